#pragma once

#include "shell/windows/WindowBase.h"

class Image;

// Tells of the season: that it comes, that it runs and where to find its room, and that it's over. Who is still in its
// unfinished room then is led out of it.
class WSeasonalAnnouncement final : public WindowBase {
 public:
  // Opens it, and notes that this was told: home doesn't say it again.
  static void Show();

  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnWindowOpen() override;
  // "go" to its room, "ok" after its end, "close".
  void OnButtonClick(std::string_view name) override;

  Ref<SceneObject> letsGoButton;
  Ref<SceneObject> okButton;
  Ref<SceneObject> closeButtonRT;
  Ref<SceneObject> ongoingBackgroundRT;
  Ref<SceneObject> timeContainerRT;
  Ref<Image> clientBgImage;
  Ref<Image> clientTitleIconImage;
  Ref<Text> titleText;
  Ref<Text> timeText;
  Ref<Text> additionalText;
  Ref<SceneObject> message;  // that text and its picture

 private:
  void UpdateCooldown();
  void ShowOver();
  void CloseWithAnimation(void (*onClosed)());
  bool blockClick = false;
  bool doneWindowOpen = false;
};
