/*
 * Takes over a finished photo, fills the window with it and with the name and client of the room
 * shown, and offers saving and sharing. Both buttons go through Save; sharing hangs on its success
 * callback, so a failed save shares nothing and only shows a message. Share then finds an
 * invitation link, kept or newly made, and ShareWith sends the photo's file with it. On closing,
 * the action from ScreenshotData runs before the texture data is cleared.
 */
#include "vaza/home/WScreenshotSaved.h"

#include "backend/cloud/BackendManager.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Device.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/LoyaltyFunctions.h"
#include "services/Screenshot.h"
#include "services/ShareApp.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "vaza/rooms/ClientRoomData.h"

template struct Registered<WScreenshotSaved>;

namespace {

// The free decor rooms keep their own index, apart from currentRoom, so the flag decides which of
// the two is looked up. Null means that no row fits, and the caller then leaves title and client
// as they are.
const ClientRoomDataRow* ShownRoom() {
  const PlayerData& player = SaveManager::playerData();
  if (!player.privateData.isFreeDecorRoom) return ClientRoomData::Instance().Find(player.publicData.currentRoom);
  for (const ClientRoomDataRow& row : ClientRoomData::Instance().FreeDecorRows)
    if (row.RoomIdx == player.publicData.currentRoomFreeDecor) return &row;
  return nullptr;
}

}  // namespace

void WScreenshotSaved::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("titleText", titleText)("descText", descText)("btnSave", btnSave)("btnShare", btnShare)("photo", photo);
  f("client", client)("helper", helper);
}

void WScreenshotSaved::InitWithData(const std::any& data) {
  const auto& screenshot = std::any_cast<const ScreenshotData&>(data);
  path = screenshot.filePath;
  closeAction = screenshot.closedAction;
  photo->sprite = screenshot.sprite;
  if (const ClientRoomDataRow* room = ShownRoom()) {
    SetText(*titleText, room->ShownName());
    // A sprite name such as client_normal turns into client_happy; one without "normal" stays the
    // same.
    const std::string happy = Utilities::Replace(room->ClientSprite, "normal", "happy");
    client->sprite = ClientRoomData::Instance().ClientSprite(happy);
  }
  // Vadiz stands on the other side already.
  client->object->SetActive(client->sprite && client->sprite->name != helper->sprite->name);
  SetText(*descText,
          outside->translate("screenshot_desc", "You can save the design to your device or share it to your friends!"));
  // The order of the tests matters: User is asked only once the backend is initialized.
  btnShare->SetActive(*BackendManager::IsInitialized && BackendManager::User());
}

void WScreenshotSaved::OnButtonClick(std::string_view name) {
  if (name == "ok") Save({});
  if (name == "share") Save({this, &WScreenshotSaved::Share});
}

void WScreenshotSaved::Save(Callback<> whenSaved) {
  const auto onSaved = [this, whenSaved](const std::string&) {
    // Reached only on success, so after a failure the button can be pressed again.
    btnSave->SetInteractable(false);
    btnSave->object->GetBelow<Text>()->SetText(outside->translate("saved", "Saved"));
    SetText(*descText, outside->translate("screenshot_saved_to_gallery", "Screenshot has been saved to your gallery"));
    whenSaved();
  };
  Core::Instance()->screenshot->SaveScreenshot(
      {this, onSaved},
      {this, [] {
         Windows().ShowInfo({.message = outside->translate("screenshot_not_saved", "The picture couldn't be saved.")});
       }});
}

void WScreenshotSaved::Share() {
  // A link made once is kept in BackendManager and used again; only an empty one is asked for
  // anew.
  if (!BackendManager::inviteURL->empty()) return ShareWith(*BackendManager::inviteURL);
  BackendManager::GenerateInvitationURI({this, [this](std::string link) {
                                           *BackendManager::inviteURL = link;
                                           ShareWith(link);
                                         }});
}

void WScreenshotSaved::ShareWith(std::string link) {
  const std::string message =
      outside->translate("screenshot_share_message", "Look how I furnished this room in Lorvane!");
  object->GetOrAdd<ShareApp>()->ShareImage(path, Device::ProductName(), ShareApp::WithLink(message, link));
  WrapperClass::LogEvent("Screenshot Share");
  LoyaltyFunctions::TrackAction("SCREENSHOT_SHARED");
}

void WScreenshotSaved::OnWindowClosed() {
  closeAction();
  Core::Instance()->screenshot->ClearLastScreenshotTextureData();
}
