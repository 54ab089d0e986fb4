/*
 * Builds the table of boosters at the first call and hands out the same one afterwards.
 */
#include "economy/boosters/BoosterData.h"

const std::vector<BoosterDataRow>& BoosterData::Rows() {
  // Each row's position equals its Idx; keep it so, because lookups by id go by position.
  static const std::vector<BoosterDataRow> rows{
      {0, "Hammer", "hammer", "Amulet", 36},
      {1, "Saw", "saw", "Amulet", 50},
      {2, "Scraper", "scraper", "Amulet", 50},
      {3, "Shuffle", "shuffle", "Amulet", 60},
      {4, "Double_Drill", "double_drill", "HeadStartBooster", 30},
      {5, "Double_Bomb", "double_bomb", "HeadStartBooster", 40},
      {6, "Double_Battery", "double_battery", "HeadStartBooster", 50},
  };
  return rows;
}
