/*
 * Hands the members of each shop record to Fields under short keys, which repeat from record to
 * record but not within one. Dates also pass Json::milliseconds; texts, counts, flags and lists go
 * without a format.
 */
#include "foundation/ShopRecords.h"

#include "engine/Fields.h"
#include "engine/Json.h"

void IAPPurchaseData::Describe(Fields& f) { f("a", id)("b", purchaseDate, Json::milliseconds); }

void SpecialOffer::Describe(Fields& f) { f("a", offerID)("b", lastShown, Json::milliseconds)("c", boughtCount); }

void TreasureChestOffer::Describe(Fields& f) {
  f("a", offerID)("b", purchaseDate, Json::milliseconds)("c", itemCollected);
}

void CashbackPromoData::Describe(Fields& f) { f("a", id)("b", startDate, Json::milliseconds); }

void BoosterShopProgress::Describe(Fields& f) { f("a", IdList)("b", canBuy)("c", resetDate, Json::milliseconds); }

void DailyRewardItem::Describe(Fields& f) {
  f("lc", lastClaim, Json::milliseconds)("id", id)("co", count)("max", max)("re", reward);
}
