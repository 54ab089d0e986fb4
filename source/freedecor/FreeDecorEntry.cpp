// The gate of the rooms of free decoration.

#include "foundation/SaveManager.h"
#include "freedecor/FreeDecorData.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/windows/WindowManager.h"
#include "vaza/rooms/ClientRoomData.h"
#include "vaza/rooms/WDownloadDecor.h"

void FreeDecorData::EnterRoom(int room) {
  PlayerData& player = SaveManager::playerData();
  // The room is set and saved before the scene loads. CreateNewDecor also files new pieces under
  // this room.
  player.publicData.currentRoomFreeDecor = room;
  player.privateData.isFreeDecorRoom = true;
  SaveManager::SaveGame();
  Core::Instance()->LoadScene(SceneID::DecorScene);
}

void FreeDecorData::CheckFreeDecorClientData(int room, Callback<bool> onComplete, Callback<bool> onCancel) {
  if (IsRoomThere(room)) return onComplete(true);
  const ClientRoomDataRow* row = ClientRoomData::Instance().FindFreeDecor(room);
  // A room that has no row is cancelled without showing a window.
  if (!row) return onCancel(true);
  WindowManager& windows = Windows();
  auto* window = windows.ShowWindow("AllScene/WDownloadDecor")->Get<WDownloadDecor>();
  // The row is copied, since this runs on a tap, long after the method has returned.
  const auto download = [=, this, row = *row] {
    if (!row.CheckGameVersion()) return window->ShowEnd(false);
    // Another tap after a failed try would otherwise add a second listener for the same window.
    FreeDecorBundleDownload.Remove(window);
    FreeDecorBundleDownload.Add(window, [=, this](int, float progress) {
      // A progress of 1 says only that the download has ended, even if packages failed, so the
      // room itself is checked.
      progress < 1 ? window->ShowProgress(progress) : window->ShowEnd(IsRoomThere(room));
    });
    DownloadFreeDecorDataAsset(room, {}, {});
  };
  window->Init(ClientRoomData::Instance().ClientSprite("free_decor_client_bg_" + std::to_string(room)),
               row->ShownName(), {window, download}, {this, [onCancel] { onCancel(true); }});
  window->OnDownloadComplete = {this, [=] {
                                  Windows().CloseActiveWindow();
                                  onComplete(true);
                                }};
  if (!allData.empty()) window->OnButtonClick("download");  // only what is new is missing: nobody needs to be asked
}
