#pragma once

#include <string_view>
#include <vector>

struct DecorDataRow;

// The rules of furnishing: what the player has, what can be bought now and for how much. All that was
// bought stands in the player's record, by room and category of furniture.
class DecorManager {
 public:
  // A category with a first look shows something before anything is bought.
  bool IsDecorHasDefault(int room, int category) const;
  // Something of the category was bought.
  bool IsOwned(int room, int category) const { return GetBoughtDecorCount(room, category) > 0; }
  bool IsOwned(int room, int category, int variant) const;

  // --- What can be bought. Once open it stays open: the record notes it when it is asked for.
  bool IsUnlocked(int room, int category, int variant) const;
  void UnlockDecor(int room, int category, int variant) const;
  bool IsCategoryUnlocked(int room, int category) const;
  // Furniture of a season is sold only while it runs.
  bool IsRoomForSale() const;
  // In coins, or in coupons in a room of the season.
  int GetDecorPrice(const DecorDataRow& row) const;

  // --- Counts
  // Variants that were paid for; a first look doesn't count.
  int GetBoughtDecorCount(int room, int category) const;
  int GetBoughtDecorCount(int room) const;
  // Categories of which something was bought.
  int GetCategoryDecorBoughtCount(int room) const;
  int GetTotalCategoryInRoom(int room) const;
  // Variants that have a price, of the room or of one category.
  int GetVariantsForSale(int room, int category = -1) const;
  // A room without its table is never complete.
  bool IsAllDecorCategoryBought(int room) const;
  // Complete rooms of that kind, up to the first locked one.
  int GetRoomCompleteCount(std::string_view roomType) const;

  // --- The room that the player is in
  int GetVariantInUse(int category) const;
  // The categories in the order in which they were first bought; an order with gaps is replaced.
  std::vector<int> GetBoughtOrder() const;
  void Use(int category, int variant) const;
  // Notes that it was bought; saved with its payment.
  void Build(int category, int variant) const;
};

DecorManager& FurnitureRules();
