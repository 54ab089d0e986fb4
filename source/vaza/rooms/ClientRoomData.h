#pragma once

#include <string_view>
#include <vector>

#include "vaza/rooms/ClientRoomDataRow.h"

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
  bool CheckSeasonalRoom(int roomIdx) const;
  // The room that the player is in belongs to a season: its furniture costs coupons, not coins.
  bool isSeasonalRoom() const;
  // None when there is no such room.
  const ClientRoomDataRow* Find(int roomIdx) const;
  // Takes in downloaded rows: one of a known room takes that row's place and its running download.
  void Merge(const std::vector<ClientRoomDataRow>& downloaded);

  std::vector<ClientRoomDataRow> Rows;
  std::vector<ClientRoomDataRow> ExtensionRows;
  std::vector<ClientRoomDataRow> FreeDecorRows;
};
