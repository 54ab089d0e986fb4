/*
 * Holds the fixed table of boosters and answers questions about it: a row by its name, the level
 * that unlocks it and the text that tells so. The rows are built once and stay for the whole run,
 * so pointers from Find remain valid.
 */
#include "board/BoosterData.h"

#include <algorithm>

#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "shell/language/RightToLeft.h"

// The first number of a row follows the order of AmuletID, from 0 for Hammer to 6 for
// DoubleBattery; keep the two in step.
const std::vector<BoosterDataRow>& BoosterData::Rows() {
  // clang-format off
  static const std::vector<BoosterDataRow> rows{
      {0, "Hammer", "hammer", "Amulet", 36, 3, {"game_level:>= 7"},
       "Destroy a selected tile", "Tap a tile to destroy it"},
      {1, "Saw", "saw", "Amulet", 50, 3, {"game_level:>= 13"},
       "Destroy all tiles in the row of the selected tile", "Tap a tile to destroy its entire row"},
      {2, "Scraper", "scraper", "Amulet", 50, 3, {"game_level:>= 17"},
       "Destroy all tiles in the column of the selected tile", "Tap a tile to destroy its entire column"},
      {3, "Shuffle", "shuffle", "Amulet", 60, 3, {"game_level:>= 18"},
       "Shuffle all the tiles", "Tap a tile to shuffle all tiles"},
      {4, "Double_Drill", "double_drill", "HeadStartBooster", 30, 3, {"game_level:>= 15"},
       "Start the game with 2 drills", ""},
      {5, "Double_Bomb", "double_bomb", "HeadStartBooster", 40, 3, {"game_level:>= 21"},
       "Start the game with 2 bombs", ""},
      {6, "Double_Battery", "double_battery", "HeadStartBooster", 50, 3, {"game_level:>= 27"},
       "Start the game with 2 batteries", ""},
  };
  // clang-format on
  return rows;
}

// Case doesn't matter but underscores do: "double_drill" finds its row, "DoubleDrill" gives null.
const BoosterDataRow* BoosterData::Find(std::string_view name) {
  const std::string lower = Utilities::ToLower(name);
  const auto found = std::ranges::find_if(Rows(), [&](auto& row) { return Utilities::ToLower(row.Name) == lower; });
  return found != Rows().end() ? &*found : nullptr;
}

// The first game_level requirement decides; without one it's 0.
int BoosterData::UnlockLevel(const BoosterDataRow& row) {
  for (const std::string& requirement : row.Requirements) {
    const std::vector<std::string> parts = Utilities::Split(requirement, ":");
    if (parts.size() != 2 || Utilities::ToLower(parts[0]) != "game_level") continue;
    // ">= 7" is split at the space and its last part, 7, is read. The comparison sign is ignored,
    // and the space before the number is needed.
    return Utilities::ParseNumber(Utilities::Split(parts[1], " ").back());
  }
  return 0;
}

std::string BoosterData::UnlockText(const BoosterDataRow& row) {
  // The shown level is one above the stored one: Hammer's 7 reads "Level 8". The pieces are passed
  // separately so that they can be ordered for languages written from right to left.
  return Utilities::InReadingOrder({outside->translate("level", "Level"), " ", std::to_string(UnlockLevel(row) + 1)});
}
