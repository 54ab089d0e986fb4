#pragma once

#include "shell/windows/WindowBase.h"
#include "social/tournaments/TournamentRecords.h"

class Image;
class Text;

// Tells what became of the player's league after a tournament.
class WLeagueInfo final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void Init(TournamentLeague currentLeague, TournamentLeague prevLeague);

 private:
  void Slide();

  Ref<Text> titleText;
  Ref<Image> oldLeague;
  Ref<Image> newLeague;
  Ref<Image> arrow;
  Ref<SceneObject> highest;
  Ref<Text> leagueName;
  Ref<Text> description;
};
