/*
 * Holds the tables of rooms and looks rooms up in them. Init and InitFreeDecor load the built-in
 * tables, and Merge adds or renews downloaded rows. A lookup by number tries built-in rows before
 * downloaded ones, so the built-in room wins when both have the number. Free decoration has its
 * own numbers and therefore its own lookup.
 */
#include "vaza/rooms/ClientRoomData.h"

#include <algorithm>

#include "engine/RunState.h"
#include "foundation/DataTable.h"
#include "foundation/DataTexts.h"
#include "foundation/SaveManager.h"

namespace {

template <class Rows>
auto FindRoom(Rows& rows, int roomIdx) {
  return std::find_if(rows.begin(), rows.end(), [=](const auto& row) { return row.RoomIdx == roomIdx; });
}

}  // namespace

ClientRoomData& ClientRoomData::Instance() { return OneARun<ClientRoomData>(); }

void ClientRoomData::Init() { DataTable::Load("DecorScene/data/client_data", Rows); }
void ClientRoomData::InitFreeDecor() { DataTable::Load("DecorScene/data/free_decor_client_data", FreeDecorRows); }

std::vector<ClientRoomDataRow> ClientRoomData::AllRows() const {
  std::vector<ClientRoomDataRow> all = Rows;
  all.insert(all.end(), ExtensionRows.begin(), ExtensionRows.end());
  return all;
}

int ClientRoomData::IndexOf(std::string_view room) const {
  for (const ClientRoomDataRow& row : AllRows())
    if (Utilities::ToLower(row.Room) == Utilities::ToLower(room)) return row.RoomIdx;
  return -1;
}

// The pointer leads into the table itself, so changes made through it last. It must not be kept
// across a Merge or an Init, which may move the rows.
ClientRoomDataRow* ClientRoomData::Find(int roomIdx) {
  for (std::vector<ClientRoomDataRow>* rows : {&Rows, &ExtensionRows})
    if (const auto row = FindRoom(*rows, roomIdx); row != rows->end()) return &*row;
  return nullptr;
}

ClientRoomDataRow* ClientRoomData::FindFreeDecor(int roomIdx) {
  const auto row = FindRoom(FreeDecorRows, roomIdx);
  return row == FreeDecorRows.end() ? nullptr : &*row;
}

bool ClientRoomData::CheckSeasonalRoom(int roomIdx) {
  const ClientRoomDataRow* row = Find(roomIdx);
  return row && row->RoomType == RoomType::SEASONAL;
}
bool ClientRoomData::isSeasonalRoom() {
  const PlayerData& player = SaveManager::playerData();
  return !player.privateData.isFreeDecorRoom && CheckSeasonalRoom(player.publicData.currentRoom);
}

void ClientRoomData::Merge(const std::vector<ClientRoomDataRow>& downloaded) {
  // What an older table had announced may be there now.
  for (const ClientRoomDataRow& row : downloaded)
    std::erase_if(AnnouncedRows, [&](const ClientRoomDataRow& other) { return other.RoomType == row.RoomType; });
  // A second pass, because in a single one a later row would erase a row of the same kind that
  // this very download has just announced.
  for (ClientRoomDataRow row : downloaded) {
    if (row.IsAnnounced()) {
      AnnouncedRows.push_back(row);
      continue;
    }
    std::vector<ClientRoomDataRow>& rows = row.RoomType == RoomType::FREE_DECOR ? FreeDecorRows : ExtensionRows;
    const auto known = FindRoom(rows, row.RoomIdx);
    if (known == rows.end()) {
      rows.push_back(row);
      continue;
    }
    if (row.RoomType == RoomType::SEASONAL && known->RoomType != RoomType::SEASONAL) continue;
    // The flag and the listeners of a running download live in the row. Without these two lines, a
    // card that waits for the room would hear no more of it.
    row.IsDownloadingDecorAsset = known->IsDownloadingDecorAsset;
    row.DecorDataBundleDownload = known->DecorDataBundleDownload;
    *known = row;
  }
}
