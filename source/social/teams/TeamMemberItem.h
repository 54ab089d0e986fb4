#pragma once

#include <vector>

#include "engine/Component.h"
#include "social/teams/TeamRecords.h"

class Image;
class MonthMedal;
class PlayerView;
class RecycledList;
class Text;

// A row of a team's members.
class TeamMemberItem final : public Component {
 public:
  void Describe(Fields& f) override;
  static void ShowAll(RecycledList& list, const std::vector<TeamMember>& members, const TeamInfo& team);
  // What they have done together: levels won, and hearts given this week.
  static std::string ScoreOf(const std::vector<TeamMember>& members);
  void Show(const TeamMember& shown, int place, const TeamInfo& team);

  Ref<Image> plate;  // green below the player's own name
  Ref<PlayerView> player;
  Ref<Text> place, role, helps, level;
  Ref<MonthMedal> title;
  Ref<SceneObject> online;      // in the player's own team
  Ref<SceneObject> kickButton;  // for the leader of the player's team

 private:
  void Kick();

  TeamMember member;
};
