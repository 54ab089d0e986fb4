#pragma once

#include <vector>

#include "engine/Component.h"
#include "social/teams/TeamRecords.h"

class RecycledList;
class TextInput;

// The page of teams that the player can join, or of those that a search finds.
class TeamListController final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  // Each time it's shown it begins anew.
  void OnEnable() override { UpdateView(); }
  void OnDisable() override;
  void UpdateView();

  Ref<RecycledList> list;
  Ref<SceneObject> notFound, spinner;
  Ref<TextInput> input;  // none without a search

 private:
  void Show(std::string fault, std::vector<TeamInfo> teams);

  int questions = 0;  // only the last one's answer is shown
};
