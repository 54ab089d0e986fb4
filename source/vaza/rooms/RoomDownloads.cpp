// How rooms come that the game didn't come with. Each has three packages: "client_3" with the pictures
// for lists, "decor_data_3" with its table of furniture, "decor_3" with the furniture itself.

#include <memory>

#include "backend/bundles/AssetBundle.h"
#include "backend/bundles/AssetBundleManager.h"
#include "backend/bundles/StoredBundle.h"
#include "engine/Sprite.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/TooltipManager.h"
#include "shell/windows/WindowManager.h"
#include "vaza/decoration/DecorData.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/HomePopUp.h"
#include "vaza/rooms/ClientRoomData.h"
#include "vaza/rooms/RoomUtilities.h"

namespace {

// FetchRoom and the checks below take their names from here, so a package is looked for under the
// same pair of keys that it was fetched with: "decor_7" and "decor_hash_7" for room 7.
StoredBundle Art(int roomIdx) { return {"decor_" + std::to_string(roomIdx), "decor_hash_" + std::to_string(roomIdx)}; }
StoredBundle Furniture(int roomIdx) {
  return {"decor_data_" + std::to_string(roomIdx), "decor_data_hash_" + std::to_string(roomIdx)};
}

}  // namespace

bool Utilities::IsDecorDownloaded(int roomIdx) {
  // Furniture that is out of date counts as not downloaded, since only Present passes. For rooms
  // of the game itself the second half ends at the index and no package is opened.
  return GetRoomArt(roomIdx) == RoomArt::Present &&
         (roomIdx < ClientRoomData::DEFAULT_DECOR_ROOM_COUNT || Furniture(roomIdx).OpenKept());
}

Utilities::RoomArt Utilities::GetRoomArt(int roomIdx) {
  if (roomIdx < ClientRoomData::DEFAULT_DECOR_ROOM_COUNT) return RoomArt::Present;
  const StoredBundle art = Art(roomIdx);
  // A kept copy has to be there before its age is asked, so Absent wins over OutOfDate.
  if (!art.OpenKept()) return RoomArt::Absent;
  return art.IsOutOfDate(art.addressKey) ? RoomArt::OutOfDate : RoomArt::Present;
}

// --- Pictures for lists

void ClientRoomData::LoadExtensionAsset(Callback<> onComplete) {
  // With no rows no callback would ever bring the count to zero, so the end is reported at once.
  if (ExtensionRows.empty()) return onComplete();
  // The callbacks share one counter, which holds the full number before the first request. With
  // three rooms it goes 3, 2, 1, 0 and onComplete runs once, even if a package answers while the
  // loop still runs.
  const auto left = std::make_shared<std::size_t>(ExtensionRows.size());
  const std::vector<ClientRoomDataRow> rows = ExtensionRows;  // tables may come anew meanwhile
  for (const ClientRoomDataRow& row : rows)
    LoadExtensionAsset(row.RoomIdx, {Core::Instance(), [left, onComplete] {
                                       if (--*left == 0) onComplete();
                                     }});
}

void ClientRoomData::LoadExtensionAsset(int roomIdx, Callback<> onComplete) {
  const std::string name = "client_" + std::to_string(roomIdx);
  const StoredBundle pictures{name, "client_hash_" + std::to_string(roomIdx)};
  pictures.Fetch(name, {Core::Instance(), [onComplete](float progress, const AssetBundle* bundle) {
                          // Reports on the way are dropped. At the end onComplete is called with
                          // or without a bundle, because the counter of the other overload waits
                          // for failed rooms too.
                          if (progress < 1) return;
                          if (bundle)
                            for (const Sprite* sprite : bundle->sprites)
                              Instance().ClientSprites[sprite->name] = sprite;
                          onComplete();
                        }});
}

const Sprite* ClientRoomData::ClientSprite(const std::string& name) const {
  // A downloaded picture goes before one of the same name in the game.
  const auto downloaded = ClientSprites.find(name);
  return downloaded == ClientSprites.end() ? Sprite::Find(name) : downloaded->second;
}

// --- A whole room

void ClientRoomData::DownloadExtensionAsset(int roomIdx) {
  ClientRoomDataRow* row = Find(roomIdx);
  // The flag sits on the row in the shared tables, so a second request for the same room is
  // ignored from whichever card it comes. OnRoomFetched clears it, and each path from here has to
  // end there.
  if (!row || row->IsDownloadingDecorAsset) return;
  row->IsDownloadingDecorAsset = true;
  AssetBundleManager& packages = *AssetBundleManager::Instance();
  // The manifest is needed before any package of the room; if it can't be had, the download ends
  // as failed.
  if (!packages.Manifest.empty()) return FetchRoom(roomIdx);
  packages.Init(AssetBundleManager::AddressOf(AssetBundleManager::GetPlatformName()),
                {Core::Instance(), [roomIdx](bool isThere) {
                   isThere ? Instance().FetchRoom(roomIdx) : Instance().OnRoomFetched(roomIdx, false);
                 }});
}

// The table first: without it the furniture is of no use.
void ClientRoomData::FetchRoom(int roomIdx) {
  const StoredBundle furniture = Furniture(roomIdx), art = Art(roomIdx);
  furniture.Fetch(furniture.addressKey,
                  {Core::Instance(), [=](float progress, const AssetBundle* table) {
                     if (progress < 1) return;
                     // A missing table isn't a failure yet. What decides is whether DecorData has
                     // rows for the room afterwards, so rows that were there before let the
                     // furniture be fetched all the same.
                     if (table) Core::Instance()->LoadBundleData(furniture.Address(), furniture.Hash(), *table);
                     if (DecorData::Instance().Rows(roomIdx).empty()) return Instance().OnRoomFetched(roomIdx, false);
                     art.Fetch(art.addressKey, {Core::Instance(), [=](float progress, const AssetBundle* pictures) {
                                                  // Only the furniture moves the progress bar; the
                                                  // table's own progress was passed over above. At 1
                                                  // the pointer itself says whether it worked: null
                                                  // means failed.
                                                  progress < 1 ? Instance().Report(roomIdx, progress)
                                                               : Instance().OnRoomFetched(roomIdx, pictures);
                                                }});
                   }});
}

void ClientRoomData::Report(int roomIdx, float progress) {
  // The row is looked up for each report, not kept by the callbacks, since the tables may be
  // replaced while a package is on its way.
  if (ClientRoomDataRow* row = Find(roomIdx)) row->DecorDataBundleDownload(roomIdx, progress);
}

void ClientRoomData::OnRoomFetched(int roomIdx, bool isThere) {
  ClientRoomDataRow* row = Find(roomIdx);
  if (!row) return;
  // The flag goes first, so whoever hears the report finds the download already over. The 1 is
  // sent after a failure too: it means ended, not succeeded.
  row->IsDownloadingDecorAsset = false;
  Report(roomIdx, 1);
  isThere ? row->ShowTooltipDownloadComplete() : row->ShowDownloadFailed();
}

void ClientRoomDataRow::ShowDownloadFailed() const {
  const std::string sorry =
      outside->translate("room_download_failed", "{0} couldn't be downloaded.\nPlease try again.");
  HomePopUp::Tell(Utilities::Replace(sorry, "{0}", ShownName()));
}

// Only at home, while nothing covers the button that leads to the rooms.
void ClientRoomDataRow::ShowTooltipDownloadComplete() const {
  const DecorSceneController* home = DecorSceneController::Find();
  // Otherwise nothing is shown, and the message isn't kept for later.
  if (!home || Windows().CurrentActiveWindow()) return;
  const std::string text = outside->translate("room_download_complete", "{0} Download Completed!");
  home->ExplainButton("Rooms", "", Utilities::Replace(text, "{0}", ShownName()));
}
