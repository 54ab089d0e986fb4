#pragma once

#include <string_view>
#include <vector>

#include "engine/Component.h"

class Image;
class Text;
struct Sprite;
class TournamentData;

// Comes before the page of a lost level when that costs more than a life: what was done for a tournament
// in this attempt, or a step of the weekday's quest.
class WProgressLoseInfo final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;
  void OnDisable() override { IsShowing = false; }
  void OnFrame() override;
  void OnButtonClick(std::string_view name);
  // The booster jar that was reached, and the one before it.
  void ShowJars(int step);

  // The level waits for it.
  bool IsShowing = false;

  // --- What the attempt did for a tournament
  Ref<Text> tournamentProgressText;
  Ref<Image> tournamentTargetImage;
  Ref<SceneObject> tournamentProgressContainer;
  // --- In one for points: the share of them that counts, now and after the failure
  Ref<Image> tournamentTrophyBefore;
  Ref<Text> tournamentTrophyBeforeText;
  Ref<Image> tournamentTrophyAfter;
  Ref<Text> tournamentTrophyAfterText;
  Ref<SceneObject> tournamentTrophyContainer;
  std::vector<const Sprite*> trophySprites;
  // --- The quests of the weekdays
  Ref<Text> divevidUzaziruvuProgressText;
  Ref<SceneObject> divevidUzaziruvuProgressContainer;
  Ref<Text> vivuzuDediduProgressAfterText;
  Ref<Text> vivuzuDediduProgressBeforeText;
  Ref<SceneObject> vivuzuDediduProgressContainer;
  Ref<SceneObject> vivuzuDediduBeforeReward, vivuzuDediduAfterReward;  // jars

 private:
  void ShowTournament();
  bool ShowProgress(const TournamentData& tournament);
  void ShowTrophies(int failures);
  void ShowQuest();
};
