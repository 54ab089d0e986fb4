#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Callback.h"
#include "vaza/rooms/ClientRoomDataRow.h"

struct AssetBundle;
struct Sprite;

// The table of rooms: those that the game came with, those that were downloaded since, and those of
// the free decoration.
class ClientRoomData {
 public:
  static constexpr int DEFAULT_DECOR_ROOM_COUNT = 3;

  static ClientRoomData& Instance();

  void Init();
  void InitFreeDecor();

  // Built-in rooms, then downloaded ones.
  std::vector<ClientRoomDataRow> AllRows() const;
  // By name, in any letter case; -1 when there is none.
  int IndexOf(std::string_view room) const;
  bool CheckSeasonalRoom(int roomIdx);
  // The room that the player is in belongs to a season: its furniture costs coupons, not coins.
  bool isSeasonalRoom();
  // None when there is no such room.
  ClientRoomDataRow* Find(int roomIdx);
  // The same among the rooms of free decoration, which count by themselves.
  ClientRoomDataRow* FindFreeDecor(int roomIdx);
  // Takes in downloaded rows: one of a known room takes that row's place and its running download. No
  // season's room takes the place of another kind. Those that are only announced are kept apart.
  void Merge(const std::vector<ClientRoomDataRow>& downloaded);

  // --- Downloads. All of them come to an end, with what there is.
  // The pictures of rooms that lists show, of one downloaded room or of all.
  void LoadExtensionAsset(Callback<> onComplete);
  void LoadExtensionAsset(int roomIdx, Callback<> onComplete);
  // A room with all that stands in it. Its row raises how much is there; 1 is the end, also of a failure,
  // of which the player is told.
  void DownloadExtensionAsset(int roomIdx);
  // By name.
  std::map<std::string, const Sprite*, std::less<>> ClientSprites;
  // Of rooms that the game came with, too; none when there is no such picture.
  const Sprite* ClientSprite(const std::string& name) const;

  std::vector<ClientRoomDataRow> Rows;
  std::vector<ClientRoomDataRow> ExtensionRows;
  std::vector<ClientRoomDataRow> FreeDecorRows;
  // "Coming soon": lists show them last, and nothing else knows them.
  std::vector<ClientRoomDataRow> AnnouncedRows;

 private:
  void FetchRoom(int roomIdx);
  void Report(int roomIdx, float progress);
  void OnRoomFetched(int roomIdx, bool isThere);
};
