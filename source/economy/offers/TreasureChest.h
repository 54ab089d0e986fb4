#pragma once

#include <string_view>
#include <vector>

// A chest: how much it holds, and who gets it.
struct TreasureChestRow {
  const char* Id;  // its row in the shop's table
  int Target;      // gems when it is full
  const char* Requirement;
};

// The chests that are filled one after the other.
namespace TreasureChest {

inline constexpr TreasureChestRow Rows[] = {
    {"treasure_chest_1", 150, "game_level:>= 25"}, {"treasure_chest_2", 300, "game_level:>= 25"},
    {"treasure_chest_3", 450, "game_level:>= 25"}, {"treasure_chest_4", 600, "game_level:>= 25"},
    {"treasure_chest_5", 750, "game_level:>= 25"},
};
// None for an unknown one.
const TreasureChestRow* Find(std::string_view id);

}  // namespace TreasureChest
