#pragma once

#include "engine/Component.h"
#include "social/teams/TeamRecords.h"

class Button;
class Image;
class Text;

// A row of a list of teams, and the facts of one: what it is, and a button to join it for players who have none.
class TeamItem final : public Component {
 public:
  void Describe(Fields& f) override;
  void Show(const TeamInfo& team);
  static std::string Kind(bool isOpen);

  Ref<Image> badge;
  Ref<Text> teamName, kind, members;
  Ref<Button> joinButton;

 private:
  void Join();
  void View();

  TeamInfo team;
};
