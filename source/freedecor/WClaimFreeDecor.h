#pragma once

#include <string>
#include <vector>

#include "freedecor/FreeDecorDataRow.h"
#include "shell/windows/WindowBase.h"

class CanvasGroup;
class LayoutGroup;
class Text;

// Empty texts say what is usual.
struct WClaimFreeDecorData {
  std::string title = {};
  std::string desc = {};
  std::string okText = {};
  std::vector<FreeDecorDataRow> rewardList = {};
};

// Shows furniture that the player was just given: its cards turn over one after the other.
class WClaimFreeDecor final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;
  void OnWindowOpen() override;
  void OnButtonClick(std::string_view name) override;

  Ref<Text> titleText;
  Ref<Text> descText;
  Ref<CanvasGroup> message;  // with that text
  Ref<SceneObject> rewardTemp;
  Ref<LayoutGroup> rewardGridLayoutGroup;
  Ref<SceneObject> okButton;
  Ref<SceneObject> letsGoButton;

 private:
  Routine<> ShowCards();

  std::vector<Ref<SceneObject>> cards;
  bool isAnimating = true;
};
