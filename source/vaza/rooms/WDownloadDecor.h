#pragma once

#include <string>

#include "engine/Callback.h"
#include "shell/windows/WindowBase.h"

class Image;
class Slider;
class Text;
struct Sprite;

// Asks whether a room shall be downloaded before it can be shown, and shows how much is there. It
// knows nothing of the download: whoever opens it gives it the two actions. A failed download can be
// tried again or given up.
class WDownloadDecor final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnButtonClick(std::string_view name) override;

  // Without a picture the window is lower.
  void Init(const Sprite* roomSpr, const std::string& roomName, Callback<> downloadAction, Callback<> cancelAction);
  // For the download's event.
  void OnDecorDataBundleDownload(int roomIdx, float progress);
  void ShowProgress(float progress);
  void ShowEnd(bool isThere);
  float CurrentDownloadProgress() const { return currentDownloadProgress; }

  // Once the room is there.
  Callback<> OnDownloadComplete;

 private:
  void ShowPanel(bool isDownloading);

  Ref<SceneObject> picture;
  Ref<Image> roomBG;
  Ref<Text> roomNameText;
  Ref<SceneObject> buttons;
  Ref<SceneObject> downloadPanel;
  Ref<Slider> downloadBar;
  Ref<Text> downloadPanelText;

  Callback<> download, cancel;
  float currentDownloadProgress = 0;
};
