#pragma once

#include "shell/windows/WindowBase.h"

class BoosterPicker;
class Image;
class QuestWidget;

// Ends a lost attempt: shows what it cost, and offers another one with helpers.
class WRetryLevel final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnWindowClosed() override;
  // "play" tries again, "quit" goes home.
  void OnButtonClick(std::string_view name) override;

  Ref<Text> titleText;
  Ref<Text> messageText;
  Ref<BoosterPicker> picker;
  Ref<Image> lifeIcon;
  Ref<SceneObject> loseIconTempleteLOTD;  // a chance of the level of the day

 private:
  void ShowLoss();
  void ShowChances();
  static Routine<> LoseAnim(Ref<SceneObject> chance);
  void AnimateJar();

  Ref<QuestWidget> jars;
  bool blockClick = false;
};
