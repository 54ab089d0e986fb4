#include "vaza/decoration/DecorManager.h"

#include <algorithm>

#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "vaza/decoration/DecorData.h"
#include "vaza/rooms/ClientRoomData.h"

namespace {

bool HasFirstLook(int room, int category) {
  const auto& tables = DecorData::Instance().Data;
  const auto table = tables.find(room);
  return table != tables.end() && std::any_of(table->second.begin(), table->second.end(), [=](const DecorDataRow& row) {
           return row.CategoryIdx == category && row.VariantIdx == 0;
         });
}

}  // namespace

int DecorManager::GetBoughtDecorCount(int room, int category) const {
  const auto& bought = SaveManager::playerData().privateData.decorItemBought;
  if (room >= static_cast<int>(bought.size()) || category >= static_cast<int>(bought[room].size())) return 0;
  return Utilities::BitCount(bought[room][category]) - HasFirstLook(room, category);
}

int DecorManager::GetCategoryDecorBoughtCount(int room) const {
  const auto& unlocked = SaveManager::playerData().privateData.decorCategoryUnlocked;
  if (room >= static_cast<int>(unlocked.size())) return 0;
  int count = 0;
  for (int category = 0; category < static_cast<int>(unlocked[room].size()); ++category)
    count += GetBoughtDecorCount(room, category) > 0;
  return count;
}

int DecorManager::GetRoomCompleteCount(std::string_view roomType) const {
  const std::vector<bool>& unlocked = SaveManager::playerData().publicData.roomUnlocked;
  int count = 0;
  for (const ClientRoomDataRow& row : ClientRoomData::Instance().AllRows()) {
    if (row.RoomType != roomType) continue;
    if (row.RoomIdx >= static_cast<int>(unlocked.size()) || !unlocked[row.RoomIdx]) break;
    const int categories = DecorData::Instance().CategoryCount(row.RoomIdx);
    count += categories > 0 && GetCategoryDecorBoughtCount(row.RoomIdx) >= categories;
  }
  return count;
}
