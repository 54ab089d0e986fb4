#pragma once

#include <string>
#include <vector>

struct BoosterDataRow {
  int Idx;
  std::string Name;
  std::string Sprite;
  std::string Type;  // "Amulet" in a level, "HeadStartBooster" before it
  int Price;         // gems
};

// The table of boosters, in the order in which panels and windows show them.
namespace BoosterData {
const std::vector<BoosterDataRow>& Rows();
}
