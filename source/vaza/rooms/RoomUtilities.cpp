/*
 * Answers from the player's save and the room tables.
 */
#include "vaza/rooms/RoomUtilities.h"

#include <iterator>

#include "foundation/Requirements.h"
#include "foundation/SaveManager.h"
#include "vaza/decoration/DecorManager.h"
#include "vaza/rooms/ClientRoomData.h"

bool Utilities::CheckDecorCategoryComplete(int roomIdx) {
  const auto& categories = SaveManager::privateData().decorCategoryUnlocked;
  // A room without a record, or with an empty one, isn't complete; otherwise zero bought of zero
  // would pass.
  return roomIdx >= 0 && roomIdx < std::ssize(categories) && !categories[roomIdx].empty() &&
         DecorManager().GetCategoryDecorBoughtCount(roomIdx) >= std::ssize(categories[roomIdx]);
}

int Utilities::GetCurrentSeasonalRoomIdx() {
  // The first seasonal row that meets its requirements wins, in table order.
  for (const ClientRoomDataRow& row : ClientRoomData::Instance().ExtensionRows)
    if (row.RoomType == RoomType::SEASONAL && CheckRequirements(row.RoomIdx, row.Requirement)) return row.RoomIdx;
  return -1;
}
