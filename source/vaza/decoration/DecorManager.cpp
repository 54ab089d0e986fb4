/*
 * Answers what furniture the player has, what is open and what it costs, by setting the rows of
 * DecorData against lists in the player's private record. Those lists go by room, then category;
 * bought and unlocked looks are bit masks with one bit per variant, while the look in use is a
 * plain number. The class keeps no state, so its const methods still change the record, and merely
 * asking whether something is unlocked may write to it. Use and GetBoughtOrder save the game
 * themselves; the other writers leave that to their caller.
 */
#include "vaza/decoration/DecorManager.h"

#include <algorithm>
#include <iterator>
#include <numeric>

#include "backend/config/ABTestManager.h"
#include "engine/Log.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/Requirements.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "shell/Constants.h"
#include "shell/Core.h"
#include "shell/Settings.h"
#include "vaza/decoration/DecorData.h"
#include "vaza/rooms/ClientRoomData.h"
#include "vaza/rooms/RoomUtilities.h"

// Core and its decorManager must exist by now, as neither is tested.
DecorManager& FurnitureRules() { return *Core::Instance()->decorManager; }

namespace {

// A reference, so whatever is written through it lands in the record itself.
PrivateData& Record() { return SaveManager::privateData(); }

// The record may know less than the tables.
template <class List>
bool Has(const std::vector<List>& lists, int room, int category) {
  // The room is tested before lists[room] is read. A negative index, such as the -1 of nothing in
  // use, gives false.
  return room >= 0 && room < std::ssize(lists) && category >= 0 && category < std::ssize(lists[room]);
}

bool HasBit(const std::vector<std::vector<int>>& masks, int room, int category, int bit) {
  return Has(masks, room, category) && Utilities::TestBinaryIntValue(masks[room][category], bit);
}

void SetBit(std::vector<std::vector<int>>& masks, int room, int category, int bit) {
  // A place that the record lacks is not added: the write is dropped and HasBit goes on answering
  // false.
  if (Has(masks, room, category)) masks[room][category] = Utilities::SetBinaryIntValue(masks[room][category], bit);
}

int VariantOf(std::string_view experiment) {
  const ABTestManager* experiments = Core::Instance()->abTestManager.get();
  // Without a manager the answer is 0, which the price rules treat like any value but 1: no
  // change.
  return experiments ? experiments->GetValue(experiment, 0) : 0;
}

}  // namespace

// --- What the player has

bool DecorManager::IsDecorHasDefault(int room, int category) const {
  return DecorData::Instance().Find(room, category, 0);
}

bool DecorManager::IsOwned(int room, int category, int variant) const {
  return HasBit(Record().decorItemBought, room, category, variant);
}

int DecorManager::GetBoughtDecorCount(int room, int category) const {
  const auto& bought = Record().decorItemBought;
  // Bits 0, 1 and 3 with a row for variant 0 give 3 - 1 = 2 paid looks. This counts on bit 0 being
  // set wherever the table has such a row.
  return Has(bought, room, category) ? Utilities::BitCount(bought[room][category]) - IsDecorHasDefault(room, category)
                                     : 0;
}

int DecorManager::GetBoughtDecorCount(int room) const {
  int count = 0;
  // The record's list of unlocked categories sets the end here, not the table, so the loop stops
  // at the first category that the record has no place for.
  for (int category = 0; Has(Record().decorCategoryUnlocked, room, category); ++category)
    count += GetBoughtDecorCount(room, category);
  return count;
}

int DecorManager::GetCategoryDecorBoughtCount(int room) const {
  int count = 0;
  // Each category adds at most 1, however many of its looks were bought.
  for (int category = 0; Has(Record().decorCategoryUnlocked, room, category); ++category)
    count += IsOwned(room, category);
  return count;
}

int DecorManager::GetTotalCategoryInRoom(int room) const { return DecorData::Instance().CategoryCount(room); }

int DecorManager::GetVariantsForSale(int room, int category) const {
  const std::vector<DecorDataRow>& rows = DecorData::Instance().Rows(room);
  return static_cast<int>(std::count_if(rows.begin(), rows.end(), [=](const DecorDataRow& row) {
    return row.Price != 0 && (category == -1 || row.CategoryIdx == category);
  }));
}

bool DecorManager::IsAllDecorCategoryBought(int room) const {
  const int categories = GetTotalCategoryInRoom(room);
  return categories > 0 && GetCategoryDecorBoughtCount(room) >= categories;
}

int DecorManager::GetRoomCompleteCount(std::string_view roomType) const {
  const std::vector<bool>& unlocked = SaveManager::publicData().roomUnlocked;
  int count = 0;
  for (const ClientRoomDataRow& row : ClientRoomData::Instance().AllRows()) {
    if (row.RoomType != roomType) continue;
    // Rooms of another type were skipped above, so a locked one among them doesn't end the count.
    // A room beyond the end of the list counts as locked.
    if (row.RoomIdx >= std::ssize(unlocked) || !unlocked[row.RoomIdx]) break;
    count += IsAllDecorCategoryBought(row.RoomIdx);
  }
  return count;
}

// --- What can be bought

bool DecorManager::IsUnlocked(int room, int category, int variant) const {
  // The setting answers before anything is written, so what it opens leaves no mark in the record.
  if (Settings::Get().unlockAllFeatures) return true;
  if (HasBit(Record().decorItemUnlocked, room, category, variant)) return true;
  const DecorDataRow* row = DecorData::Instance().Find(room, category, variant);
  if (!row || !Utilities::CheckRequirements(room, row->Requirements)) return false;
  // From here on the bit answers, and the requirements of this look are not checked again.
  UnlockDecor(room, category, variant);
  Log::Debug("Decor Item Unlocked! category, variant: " + std::to_string(category) + ", " + std::to_string(variant));
  return true;
}

void DecorManager::UnlockDecor(int room, int category, int variant) const {
  SetBit(Record().decorItemUnlocked, room, category, variant);
}

bool DecorManager::IsCategoryUnlocked(int room, int category) const {
  if (Settings::Get().unlockAllFeatures) return true;
  auto& unlocked = Record().decorCategoryUnlocked;
  if (!Has(unlocked, room, category)) return false;
  const DecorDataRow* row = DecorData::Instance().FirstForSale(room, category);
  // The first look for sale opens the whole category. The flag is only ever raised here, so a
  // failed check returns what was noted before.
  if (row && Utilities::CheckRequirements(room, row->Requirements)) unlocked[room][category] = true;
  return unlocked[room][category];
}

bool DecorManager::IsRoomForSale() const {
  if (!ClientRoomData::Instance().isSeasonalRoom()) return true;
  // A running season is not enough: the player must also stand in the room of the current one, not
  // in that of another season.
  return Season().isAnySeasonAvailable() && Utilities::GetCurrentSeasonalRoomIdx() == CurrentRoom();
}

int DecorManager::GetDecorPrice(const DecorDataRow& row) const {
  // What a player pays of the table's price, by room.
  constexpr float factors[] = {0.5f, 0.5f, 0.35f, 0.2f, 0.2f, 0.25f, 0.3f, 0.75f};
  int price = static_cast<int>(row.Price);
  // Rooms of a season skip both experiments and cost what the table says.
  if (ClientRoomData::Instance().isSeasonalRoom()) return price;
  // Prices under 100 and rooms without a factor stay as they are. The range check also keeps the
  // index inside the array.
  if (price >= 100 && VariantOf(Constants::AB_ROOMPRICE) == 1 && row.RoomIdx >= 0 && row.RoomIdx < std::ssize(factors))
    price = static_cast<int>(row.Price * factors[row.RoomIdx]);
  if (Record().isFreeDecorRoom || VariantOf(Constants::AB_DECOR_REPLACEMENT_PRICE) != 1) return price;
  // The second look and the third one come cheaper.
  const int bought = GetBoughtDecorCount(CurrentRoom(), row.CategoryIdx);
  // With both experiments at 1, a price of 1000 in room 0 becomes 500, then 250 with one look
  // bought and 125 with two. From three on it is 500 again. Fractions are cut off. The count is
  // taken in the current room, so the row should belong to it.
  return bought == 1 ? price / 2 : bought == 2 ? price / 4 : price;
}

// --- The room that the player is in

int DecorManager::GetVariantInUse(int category) const {
  const auto& inUse = Record().decorItemLevel;
  // -1 means that the record has no place for the category.
  return Has(inUse, CurrentRoom(), category) ? inUse[CurrentRoom()][category] : -1;
}

std::vector<int> DecorManager::GetBoughtOrder() const {
  auto& orders = Record().decorBoughtOrder;
  // Only ever grows the list, so that the current room has an entry to read and to replace.
  orders.resize(std::max<std::size_t>(orders.size(), CurrentRoom() + 1));
  std::vector<int> order = orders[CurrentRoom()];
  const int categories = GetTotalCategoryInRoom(CurrentRoom());
  std::erase_if(order, [categories](int category) { return category < 0 || category >= categories; });
  // With three categories, {2, 0, 7} loses the 7, is then too short and becomes {0, 1, 2}, which
  // is saved. An order that is long enough is returned without saving.
  if (std::ssize(order) >= categories) return order;
  order.resize(categories);
  std::iota(order.begin(), order.end(), 0);
  orders[CurrentRoom()] = order;
  SaveManager::SaveGame();
  return order;
}

void DecorManager::Use(int category, int variant) const {
  auto& inUse = Record().decorItemLevel;
  // Ownership isn't checked here, so the caller must know that the player may use this look.
  if (Has(inUse, CurrentRoom(), category)) inUse[CurrentRoom()][category] = variant;
  SaveManager::SaveGame();
}

void DecorManager::Build(int category, int variant) const {
  // Adds to the looks bought before and leaves the one in use alone; Use changes that.
  SetBit(Record().decorItemBought, CurrentRoom(), category, variant);
}
