#pragma once

#include <string_view>

// What the player furnished, by room and category of furniture. Nothing is sold yet.
class DecorManager {
 public:
  // Variants that were paid for; a first look doesn't count.
  int GetBoughtDecorCount(int room, int category) const;
  // Categories of which something was bought.
  int GetCategoryDecorBoughtCount(int room) const;
  // Rooms of that kind in which every category has something bought, up to the first locked one.
  int GetRoomCompleteCount(std::string_view roomType) const;
};
