#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"

class PanelController;
struct VotingRequirement;

// The drawer with a contest's wishes: how far each one is met, and a way to the furniture that it wants.
class VotingRequirementController final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name);

  // Counts what stands in the room, copies too. It also does so by itself.
  void UpdateVotingRequirements();
  static bool IsAllRequirementComplete();

  Ref<SceneObject> itemTemplate;
  Ref<SceneObject> submitButton;
  Ref<SceneObject> drawer, arrow;

 private:
  static int CountMatching(const VotingRequirement& wish);
  static std::vector<int> Counts();
  void Refresh();
  std::vector<int> shown;
  static void OpenShop(const VotingRequirement& wish);
  bool isOut = false;  // only its tab is seen
};
