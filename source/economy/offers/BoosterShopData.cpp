/*
 * Holds the fixed table of packs and looks them up by id. The manager draws from the rows and
 * saves only their ids, so price and contents are read from here again whenever an offer is shown
 * or bought.
 */
#include "economy/offers/BoosterShopData.h"

#include <algorithm>

// Built at the first call and kept until the program ends, so pointers to rows stay valid; the
// manager even compares their addresses. Items lists amounts and kinds parted by a bar: "3
// Hammer|3 Shuffle" is two rewards. A row without a fifth value isn't seasonal. Pairs 1 to 18 are
// for boosters and lives, 19 to 23 for coupons, which leaves enough different pairs for three
// draws without repeats. An id that is renamed or removed makes the manager replace a saved set of
// offers that contains it.
const std::vector<BoosterShopDataRow>& BoosterShopData::Rows() {
  // clang-format off
  static const std::vector<BoosterShopDataRow> rows{
      {"hammer_3", 1, "3 Hammer", 34},
      {"hammer_9", 1, "9 Hammer", 97},
      {"saw_3", 2, "3 Saw", 48},
      {"saw_9", 2, "9 Saw", 135},
      {"scraper_3", 3, "3 Scraper", 48},
      {"scraper_9", 3, "9 Scraper", 135},
      {"shuffle_3", 4, "3 Shuffle", 57},
      {"shuffle_9", 4, "9 Shuffle", 162},
      {"shuffle_hammer_3", 5, "3 Hammer|3 Shuffle", 86},
      {"shuffle_hammer_9", 5, "9 Hammer|9 Shuffle", 243},
      {"shuffle_saw_3", 6, "3 Saw|3 Shuffle", 95},
      {"shuffle_saw_9", 6, "9 Saw|9 Shuffle", 270},
      {"shuffle_scraper_3", 7, "3 Scraper|3 Shuffle", 95},
      {"shuffle_scraper_9", 7, "9 Scraper|9 Shuffle", 270},
      {"saw_scraper_3", 8, "3 Saw|3 Shuffle", 86},
      {"saw_scraper_9", 8, "9 Saw|9 Shuffle", 243},
      {"double_drill_3", 9, "3 Double_Drill", 29},
      {"double_drill_9", 9, "9 Double_Drill", 81},
      {"double_bomb_3", 10, "3 Double_Bomb", 38},
      {"double_bomb_9", 10, "9 Double_Bomb", 108},
      {"double_battery_3", 11, "3 Double_Battery", 48},
      {"double_battery_9", 11, "9 Double_Battery", 135},
      {"double_blast_3", 12, "3 Double_Drill|3 Double_Bomb", 62},
      {"double_blast_9", 12, "9 Double_Drill|9 Double_Bomb", 176},
      {"headstarts_pack_3", 13, "3 double_drill|3 double_bomb|3 double_battery", 114},
      {"headstarts_pack_9", 13, "9 double_drill|9 double_bomb|9 double_battery", 324},
      {"boosters_pack_5", 14, "5 hammer|5 saw|5 scraper", 219},
      {"boosters_pack_15", 14, "15 hammer|15 saw|15 scraper", 621},
      {"infinite_lives_2", 15, "120 infinite_life", 143},
      {"infinite_lives_4", 15, "240 infinite_life", 270},
      {"drills_3", 16, "3 Saw|3 Double_Drill", 76},
      {"drills_9", 16, "9 Saw|9 Double_Drill", 216},
      {"mega_pack_3", 17, "3 hammer|3 saw|3 scraper|3 shuffle|3 double_drill|3 double_bomb|3 double_battery", 300},
      {"mega_pack_9", 17, "9 hammer|9 saw|9 scraper|9 shuffle|9 double_drill|9 double_bomb|9 double_battery", 853},
      {"boosters_lives_2", 18, "3 hammer|3 saw|3 scraper|3 shuffle|120 infinite_life", 310},
      {"boosters_lives_4", 18, "9 hammer|9 saw|9 scraper|9 shuffle|240 infinite_life", 909},
      {"halloween_coupons_30", 19, "60 seasonal_currency", 29, true},
      {"halloween_coupons_90", 19, "180 seasonal_currency", 81, true},
      {"halloween_coupons_50", 20, "100 seasonal_currency", 48, true},
      {"halloween_coupons_150", 20, "300 seasonal_currency", 135, true},
      {"halloween_coupons_75", 21, "150 seasonal_currency", 71, true},
      {"halloween_coupons_225", 21, "450 seasonal_currency", 203, true},
      {"halloween_coupons_90", 22, "180 seasonal_currency", 86, true},
      {"halloween_coupons_270", 22, "540 seasonal_currency", 243, true},
      {"halloween_coupons_125", 23, "250 seasonal_currency", 119, true},
      {"halloween_coupons_375", 23, "750 seasonal_currency", 338, true},
  };
  // clang-format on
  return rows;
}

// The string_view makes this compare the text of the ids, not their addresses. The search runs in
// table order, so the place of a row decides which one is found when an id occurs twice:
// "halloween_coupons_90" gives the row for 81 gems, not the one for 86.
const BoosterShopDataRow* BoosterShopData::Find(std::string_view id) {
  const auto found = std::ranges::find(Rows(), id, &BoosterShopDataRow::Id);
  return found != Rows().end() ? &*found : nullptr;
}
