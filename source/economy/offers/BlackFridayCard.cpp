/*
 * Fills the card's texts from its shop row: the contents, the discount, and the number still for
 * sale, which is the row's limit less the player's saved purchases of that row.
 */
#include "economy/offers/BlackFridayCard.h"

#include <algorithm>

#include "economy/shop/ShopDataRow.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "shell/language/RightToLeft.h"

template struct Registered<BlackFridayCard>;

void BlackFridayCard::Describe(Fields& f) {
  ShopCard::Describe(f);
  f("ribbonText", ribbonText)("limitedText", limitedText);
}

void BlackFridayCard::ShowRewards() {
  const auto translate = [](const char* key, const char* fallback, int number) {
    return Utilities::Replace(outside->translate(key, fallback), "{0}", std::to_string(number));
  };
  std::string contents;
  // Items of type FreeDecor become a translated phrase with their number; the rest are an amount
  // followed by an icon.
  for (const RegularData& item : Utilities::ParseRegular(data->Items))
    contents += item.type == RegularType::FreeDecor
                    ? translate("random_other_furniture", "{0} Random other furniture items", item.amount)
                    : item.amountString + " " + Utilities::GetIcon(item.texture) + " ";
  description->SetText(contents);
  ribbonText->SetText(translate("percent_off", "{0}%\nOFF", data->Sale));
  const auto& bought = SaveManager::privateData().purchasedIAPs;
  // A saved purchase with this id uses up one of the limit: with a limit of 3 and one such
  // purchase, left is 2 and the text reads 2/3.
  const auto left = data->PurchasedLimit - std::ranges::count(bought, data->Id, &IAPPurchaseData::id);
  limitedText->SetText(Utilities::WithValue(outside->translate("limited", "Limited"),
                                            std::to_string(left) + "/" + std::to_string(data->PurchasedLimit)));
}
