#pragma once

#include <string>
#include <string_view>
#include <vector>

// One kind of booster: its name, what it costs and what players read of it.
struct BoosterDataRow {
  int Idx;  // AmuletID
  std::string Name;
  std::string Sprite;
  std::string Type;                       // "Amulet" in a level, "HeadStartBooster" before it
  int Price;                              // gems
  int Amount;                             // that the price buys
  std::vector<std::string> Requirements;  // to unlock it
  std::string Description;                // English
  std::string UsageInfo;                  // what to tap, while it is aimed
};

// The table of boosters, in the order in which panels and windows show them.
namespace BoosterData {
const std::vector<BoosterDataRow>& Rows();
// In any case; none when there is no such booster.
const BoosterDataRow* Find(std::string_view name);
// How many normal levels must be won for it.
int UnlockLevel(const BoosterDataRow& row);
// What stands on its lock: "Level 8".
std::string UnlockText(const BoosterDataRow& row);
}  // namespace BoosterData
