/*
 * Writes the gems large as the reward and the furniture below as the description, one line for
 * each kind.
 */
#include "economy/offers/FurnitureOfferCard.h"

#include "economy/shop/ShopDataRow.h"
#include "engine/Classes.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Utilities.h"

template struct Registered<FurnitureOfferCard>;

// The gems, the furniture for the contest, and any other.
void FurnitureOfferCard::ShowRewards() {
  static constexpr const char* kinds[][2] = {
      {"bonus_contest_furniture", "BONUS {0} Surprise Contest furniture"},
      {"random_other_furniture", "{0} Random other furniture items"},
  };
  const std::vector<RegularData> items = Utilities::ParseRegular(data->Items);
  std::string contents;
  // The order in the row decides the text: item 0 must be the gems, item 1 takes the contest text
  // and item 2 the other one. There are texts for just these two.
  for (std::size_t i = 1; i < items.size(); ++i)
    contents += (i > 1 ? "\n" : "") + Utilities::Replace(outside->translate(kinds[i - 1][0], kinds[i - 1][1]), "{0}",
                                                         std::to_string(items[i].amount));
  reward->SetText(Utilities::GetIcon("gem") + " " + items.at(0).amountString);
  description->SetText(contents);
}
