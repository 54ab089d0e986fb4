#pragma once

#include "shell/windows/WindowBase.h"

// Tells who has won every level that new ones are on their way, and that harder ones wait meanwhile.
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
