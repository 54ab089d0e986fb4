// The room that waits at home: what it needs before the home screen can show it.

#include "backend/bundles/AssetBundleManager.h"
#include "backend/cloud/BackendManager.h"
#include "engine/Patience.h"
#include "engine/Reply.h"
#include "engine/SceneObject.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/contest/ContestRoom.h"
#include "freedecor/contest/VotingService.h"
#include "shell/title/TitleSceneController.h"
#include "shell/windows/WindowManager.h"
#include "vaza/rooms/ClientRoomData.h"
#include "vaza/rooms/RoomUtilities.h"
#include "vaza/rooms/WDownloadDecor.h"

namespace {

// Rooms from this one on always come as additional content.
constexpr int firstAdditionalRoom = 4;

void GoToFirstRoom() {
  PlayerData& player = SaveManager::playerData();
  player.publicData.currentRoom = 0;
  player.privateData.isFreeDecorRoom = false;
  SaveManager::SaveGame();
}

void DownloadRoom(WDownloadDecor& window, int room) {
  ClientRoomData& rooms = ClientRoomData::Instance();
  if (rooms.Find(room)->CheckGameVersion()) return rooms.DownloadExtensionAsset(room);
  window.OnDecorDataBundleDownload(room, 1);  // ended without it: the player is asked again
}

}  // namespace

// The player's own room, or a contest's. Without a network it opens when all of it is on this device. One that is over
// needs nothing any more: home leads out of it, and tells.
Routine<> TitleSceneController::PrepareFreeDecorRoom() {
  FreeDecorData& catalogue = *FreeDecorData::Instance();
  const int room = SaveManager::publicData().currentRoomFreeDecor;
  ShowLoading(outside->translate("retrieving_your_data", "Retrieving your data"));
  const RunningRoutine catalogueNews = StartRoutine(AskForFreeDecor());
  if (room > 0) co_await AskForContest();
  co_await catalogueNews;
  if (room > 0 && ContestRoom::IsOver()) co_return;
  if (catalogue.IsRoomThere(room)) co_return;
  if (!*BackendManager::IsOnline) co_return GoToFirstRoom();
  CloseLoading();
  const Reply<bool> isThere, isRefused;
  catalogue.CheckFreeDecorClientData(room, isThere.To(this), isRefused.To(this));
  co_await Until([&] { return isThere() || isRefused(); });
  if (isRefused()) GoToFirstRoom();
}

// Without it the player comes home to the first room (ContestRoom.h).
Routine<> TitleSceneController::AskForContest() {
  constexpr double patience = 10;
  const Reply<> isKnown;
  VotingService::Instance()->PrepareRoom(isKnown.To(this));
  co_await CameWithin(patience, isKnown);
}

// What is new of the free decoration. Nobody waits long for it: the next start asks again.
Routine<> TitleSceneController::AskForFreeDecor() {
  if (!*BackendManager::IsOnline) co_return;
  constexpr double patience = 3;
  const Reply<> isKnown;
  FreeDecorData::Instance()->InitDownloadId(isKnown.To(this));
  co_await CameWithin(patience, isKnown);
}

Routine<> TitleSceneController::PrepareRoom() {
  if (SaveManager::privateData().isFreeDecorRoom) co_return co_await PrepareFreeDecorRoom();
  if (!*BackendManager::IsOnline) co_return;
  bool& isOffered = AssetBundleManager::Instance()->checkAdditionalDataInInit;
  const int room = CurrentRoom();
  const bool needsContent = room >= firstAdditionalRoom || !ClientRoomData::Instance().Find(room);
  if (needsContent && !std::exchange(isOffered, true)) co_await OfferContent();
  co_await CheckClientDecorData();
}

// Whether it came or not, and also when the player doesn't want it, the way goes on.
Routine<> TitleSceneController::OfferContent() {
  WindowManager* windows = &Windows();
  CloseLoading();
  windows->ShowWindow("Decor/WDownloadBundle");
  co_await While([windows] { return windows->CurrentActiveWindow() != nullptr; });
}

// On a new device the room may not be there yet: it's downloaded, or the player goes to the first one.
Routine<> TitleSceneController::CheckClientDecorData() {
  const int room = CurrentRoom();
  const bool isThere = Utilities::IsDecorDownloaded(room);
  ClientRoomDataRow* row = ClientRoomData::Instance().Find(room);
  if (!row || (isThere && room >= SaveManager::AvailableRoomCount())) co_return GoToFirstRoom();
  if (isThere) co_return;

  CloseLoading();
  WindowManager* windows = &Windows();
  auto* window = windows->ShowWindow("AllScene/WDownloadDecor")->Get<WDownloadDecor>();
  window->Init(ClientRoomData::Instance().ClientSprite("client_bg_" + std::to_string(room)), row->ShownName(),
               {window, [=] { DownloadRoom(*window, room); }}, {this, [] { GoToFirstRoom(); }});
  window->OnDownloadComplete = {windows, [windows] { windows->CloseActiveWindow(); }};
  row->DecorDataBundleDownload.Add(window, &WDownloadDecor::OnDecorDataBundleDownload);
  // Whoever had it before is only asked when the new one doesn't come.
  if (Utilities::GetRoomArt(room) != Utilities::RoomArt::Absent) window->OnButtonClick("download");
  co_await While([self = Ref<WDownloadDecor>(window)] { return static_cast<bool>(self); });
}
