/*
 * Declares the window for a team found by search; it keeps its own copy of the team and its
 * members, so later redraws need no new data.
 */
#pragma once

#include <vector>

#include "shell/windows/WindowBase.h"
#include "social/teams/TeamRecords.h"

class RecycledList;
class TeamItem;

// Another team from near.
class WSearchTeamInfo final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;

  Ref<RecycledList> list;
  Ref<TeamItem> facts;
  Ref<Text> description, score;
  Ref<SceneObject> spinner;

 private:
  void ShowList();

  TeamInfo team;
  std::vector<TeamMember> members;
};
