#pragma once

#include "shell/windows/WindowBase.h"

// A piece of news. Its look comes with a package, its texts and what its one button does from the remote
// configuration.
class WAnnouncement final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnWindowClosed() override;
  // The button: the window closes, then it happens.
  void OnButtonClick(std::string_view name) override;

 private:
  Ref<SceneObject> present;  // the card that is copied for each reward, where the window has one
  bool hasClickedAnnouncementButton = false;
};
