#pragma once

#include "shell/windows/WindowBase.h"

// Tells who has won every level that harder ones wait, and where coins come from now.
class WMaxLevelNotif final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;
  void OnWindowClosed() override;

 private:
  Ref<SceneObject> checkIcon;
  bool disableChecked = false;  // not to be shown again
};
