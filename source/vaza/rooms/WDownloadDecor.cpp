/*
 * Switches one window between two states: the two buttons, or a bar with a percentage. Init fills
 * it and keeps the opener's actions. The download button brings the bar, and progress then arrives
 * through OnDecorDataBundleDownload, which ends either in the completion callback or with the
 * buttons back.
 */
#include "vaza/rooms/WDownloadDecor.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Slider.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "shell/language/RightToLeft.h"
#include "vaza/rooms/RoomUtilities.h"

template struct Registered<WDownloadDecor>;

void WDownloadDecor::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("picture", picture)("roomBG", roomBG)("roomNameText", roomNameText)("buttons", buttons);
  f("downloadPanel", downloadPanel)("downloadBar", downloadBar)("downloadPanelText", downloadPanelText);
}

void WDownloadDecor::Init(const Sprite* roomSpr, const std::string& roomName, Callback<> downloadAction,
                          Callback<> cancelAction) {
  download = std::move(downloadAction);
  cancel = std::move(cancelAction);
  roomBG->sprite = roomSpr;
  picture->SetActive(roomSpr != nullptr);
  constexpr float heightWithoutPicture = 425;
  if (!roomSpr) object->Rect()->SetSize({object->Rect()->Size().x, heightWithoutPicture});
  SetText(*roomNameText, roomName);
  ShowPanel(false);
}

void WDownloadDecor::ShowPanel(bool isDownloading) {
  buttons->SetActive(!isDownloading);
  downloadPanel->SetActive(isDownloading);
}

void WDownloadDecor::OnButtonClick(std::string_view name) {
  if (name == "download") {
    // The panel changes before the action runs, so a failure that is reported from inside
    // download() can still bring the buttons back.
    ShowPanel(true);
    download();
  }
  if (name == "cancel") {
    OnDownloadComplete = {};  // a download goes on, but nobody waits for it any more
    cancel();
    CloseWindow();
  }
}

void WDownloadDecor::OnDecorDataBundleDownload(int roomIdx, float progress) {
  // A progress of 1 says that the download is over, not that it worked; whether the room is on the
  // device decides that.
  progress < 1 ? ShowProgress(progress) : ShowEnd(Utilities::IsDecorDownloaded(roomIdx));
}

// What failed can be tried again.
void WDownloadDecor::ShowEnd(bool isThere) {
  currentDownloadProgress = 1;
  isThere ? OnDownloadComplete() : ShowPanel(false);
}

void WDownloadDecor::ShowProgress(float progress) {
  currentDownloadProgress = progress;
  // The cast cuts: 0.999 gives "99%".
  const std::string percent = std::to_string(static_cast<int>(progress * 100)) + "%";
  downloadPanelText->SetText(
      Utilities::InReadingOrder({outside->translate("downloading", "Downloading"), " ", percent}));
  downloadBar->SetValue(progress);
}
