#pragma once

#include <string_view>

// What the player furnished. Rooms are not sold yet.
class DecorManager {
 public:
  int GetBoughtDecorCount(int /*room*/, int /*category*/) const { return 0; }
  int GetCategoryDecorBoughtCount(int /*room*/) const { return 0; }
  int GetRoomCompleteCount(std::string_view /*roomType*/) const { return 0; }
};
