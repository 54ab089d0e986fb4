#pragma once

#include <vector>

#include "events/movescollector/MovesCollector.h"
#include "shell/windows/WindowBase.h"

class Button;
class Rectangle;
class Slider;

struct WMovesCollectorData {
  bool showWindowOnClosed = false;  // the window before a level comes back after it
};

// The basket's way along its targets. What was reached has to be claimed before the window closes.
class WMovesCollector final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;
  void OnFirstFrame() override;
  void OnWindowClosed() override;
  // "close", or the number of a target.
  void OnButtonClick(std::string_view name) override;

 private:
  void ShowTarget(SceneObject& item, std::size_t index);
  void OnRewardClick(std::size_t index);
  void UpdateView();
  bool CanClaim(std::size_t index) const;
  void CheckCloseButton();

  Ref<Text> timeLeftText, descText;
  Ref<Button> closeButton;
  Ref<Slider> progressSlider;
  Ref<SceneObject> rewardTemplateRT;
  Ref<Rectangle> window;
  std::vector<Ref<SceneObject>> rewardList;
  std::vector<MovesCollector::Target> targets;
  int moves = 0;  // as it opened: midnight takes nothing away that is shown
  WMovesCollectorData initData;
};
