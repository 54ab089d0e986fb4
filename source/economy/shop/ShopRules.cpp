/*
 * Works out which rows the shop lists and when they go, from the row itself and the state of
 * season, offers, contest and save. IsShown asks a chain of small checks, all of which must hold.
 * TimeLeft takes its end from the first source that fits the row, so the order of its cases
 * matters. NextEnd compares the TimeLeft of the offers that count for the home button.
 */
#include "economy/shop/ShopRules.h"

#include <algorithm>

#include "backend/bundles/AssetBundleManager.h"
#include "economy/offers/CashbackOffer.h"
#include "economy/offers/IAPChest.h"
#include "economy/offers/MonthlyPassOffer.h"
#include "economy/offers/SpecialOfferManager.h"
#include "economy/shop/ShopData.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/Requirements.h"
#include "foundation/SaveManager.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/contest/VotingService.h"
#include "shell/Settings.h"

namespace {

bool MeetsRequirements(const ShopDataRow& row) {
  // The cheat skips the requirements of these rows alone; the other checks in IsShown still apply
  // to them.
  if (row.Has("special_") && Settings::Get().cheatActivate) return true;
  return Utilities::CheckRequirements(CurrentRoom(), row.Requirement);
}

// The season's greatest pack costs less on its last three days, under another id.
bool IsInSeason(const ShopDataRow& row) {
  if (row.Category != ShopCategories::Seasonal) return true;
  if (!Season().isAnySeasonAvailable()) return false;
  // The two ids take turns: coupon_pack_6 until the last three days, coupon_pack_6_2 during them.
  // They are compared whole, because Has("coupon_pack_6") would also find the second.
  if (row.Id == "coupon_pack_6") return !Season().isLastThreeDays();
  return row.Id != "coupon_pack_6_2" || Season().isLastThreeDays();
}

// The end of an offer that was made when something was reached; unset for other rows.
DateTime LuckyDealEnd(const ShopDataRow& row) {
  return row.Has("100_level_bundle")    ? SaveManager::privateData().luckyDeal1EndDate
         : row.Has("decor_room_bundle") ? SaveManager::privateData().luckyDeal2EndDate
                                        : DateTime();
}
bool IsLuckyDeal(const ShopDataRow& row) { return row.Has("100_level_bundle") || row.Has("decor_room_bundle"); }

// Phones with the one store sell other bundles than all other machines.
bool IsForThisPlatform(const ShopDataRow& row) {
  const bool isBundle = row.Category == ShopCategories::Bundles;
  // Away from Android only the bundle variants are left out.
  if (AssetBundleManager::GetPlatformName() != "Android") return !isBundle || !row.IsBundleVariant;
  if (row.Category == ShopCategories::GemsPack) return false;
  if (row.Has("dream_bundle") && !SaveManager::privateData().isFreeDecorRoom) return false;
  // On Android it is the other way round: of the bundles only variants are sold, and of these no
  // coin bundles. Rows of other categories pass.
  return !isBundle || (row.IsBundleVariant && !row.Has("coin_bundle"));
}

// As long as the player's contest takes designs.
double ContestTimeLeft() {
  const VotingSetting* contest = VotingService::Instance()->Own();
  // -1 without a contest of the player's own or outside its submission phase. TimeLeft hands this
  // on as no countdown.
  return contest && contest->PhaseNow() == Phase::SUBMISSION ? contest->SubmitEnd() - outside->now() : -1;
}

// Whether the offer that sells the row runs.
bool IsOfferRunning(const ShopDataRow& row) {
  if (row.Id == "monthly_pass") return MonthlyPassOffer::Instance().IsActive();
  // Compared by address, so a copy of the row would not count as the active offer.
  if (row.Has("treasure_chest")) return IAPChest::Instance().currentActiveOffer == &row;
  // These checks by id come before those by Variety and so decide alone for the rows they match.
  if (row.Has("dreamvaza_pack")) return SaveManager::privateData().isFreeDecorRoom && ContestTimeLeft() > 0;
  if (row.Has("special_1")) return SaveManager::privateData().isFreeDecorRoom;
  if (row.Has("special_4")) return Season().isAnySeasonAvailable();
  // Again by address. The second call is made only for the row that is the active offer already.
  if (row.Variety == ShopVariety::SpecialOffer)
    return SpecialOffers().currentActiveOffer == &row && SpecialOffers().ActivateOfferIfMetRequirement(row, false);
  // Ordinary rows pass here; cashback rows are asked for by their id.
  return row.Variety != ShopVariety::CashbackPromo || CashbackOffer::Instance().OfferIsCurrentlyActive(row.Id);
}

// When the running sale by the calendar ends, in seconds since 1970; 0 when none runs. It may have several
// periods, "timestamp:>= 1637884800000", "timestamp:<= 1637895600000//timestamp:>= 1637928000000".
double EndOfRequirement(const ShopDataRow& row) {
  const double now = outside->now().UnixMilliseconds() / 1000.;
  double start = 0, end = 0;
  for (const std::string& requirement : row.Requirement)
    for (const std::string& part : Utilities::Split(requirement, "//")) {
      if (part.find("timestamp") == part.npos) continue;
      // The number after the space is in milliseconds, too large for 32 bits. A part without a
      // space makes at(1) throw.
      const double time = Utilities::ParseNumber<std::int64_t>(Utilities::Split(part, " ").at(1)) / 1000.;
      const bool isStart = part.find('>') != part.npos;
      // Keeps the latest start that has passed and the first end still to come, so ends have to be
      // listed in order of time. In the example above, at 1637890000 the start is 1637884800 and
      // the end 1637895600, which leaves 5600 seconds. The second start lies ahead and is ignored.
      if (isStart && time <= now) start = std::max(start, time);
      if (!isStart && time > now && end == 0) end = time;
    }
  if (start == 0 || end == 0) return 0;
  // A Duration replaces the listed end and counts from the start: 60 minutes end the row 3600
  // seconds after it.
  return row.Duration > 0 ? start + row.Duration * 60 : end;
}

}  // namespace

bool ShopRules::IsLeft(const ShopDataRow& row) {
  if (row.PurchasedLimit < 1) return true;
  // Counts saved purchases under this very id. With a limit of 1, one purchase gives 1 < 1 and the
  // row is gone.
  return std::ranges::count(SaveManager::privateData().purchasedIAPs, row.Id, &IAPPurchaseData::id) <
         row.PurchasedLimit;
}

bool ShopRules::IsShown(const ShopDataRow& row) {
  // The end of a lucky deal is asked only for lucky deals, since for other rows it is unset.
  return row.ShowInShop && MeetsRequirements(row) && IsLeft(row) && IsInSeason(row) &&
         (!IsLuckyDeal(row) || outside->now() < LuckyDealEnd(row)) && IsForThisPlatform(row) && IsOfferRunning(row) &&
         FreeDecorData::CanGiveAll(row.Items);
}

double ShopRules::TimeLeft(const ShopDataRow& row) {
  if (row.Id == "monthly_pass") {
    MonthlyPassOffer& pass = MonthlyPassOffer::Instance();
    return pass.IsActive() ? pass.GetOfferTimeLeft() : -1;
  }
  if (row.Has("dreamvaza_pack")) return ContestTimeLeft();
  // Rows of the season share its end, whatever their Variety or Requirement says.
  if (row.Category == ShopCategories::Seasonal) return Season().TimeLeft();
  if (row.Variety == ShopVariety::CashbackPromo) return CashbackOffer::Instance().GetCountdownTime(row.Id);
  if (row.Variety == ShopVariety::SpecialOffer)
    return SpecialOffers().currentActiveOffer ? SpecialOffers().GetOfferTimeLeft(row) : -1;
  // 0 means that no sale by the calendar runs, and the row may still be a lucky deal.
  if (const double end = EndOfRequirement(row)) return end - outside->now().UnixMilliseconds() / 1000.;
  return IsLuckyDeal(row) ? LuckyDealEnd(row) - outside->now() : -1;
}

// Only offers made for this player count; a sale by the calendar doesn't, and the pass has a button of its own.
double ShopRules::NextEnd() {
  double next = -1;
  for (const ShopDataRow& row : ShopData::Rows()) {
    if ((row.Variety == ShopVariety::Ordinary && !IsLuckyDeal(row)) || row.Id == "monthly_pass" || !IsLeft(row))
      continue;
    const double left = TimeLeft(row);
    // Values below 0 are passed over, and the smallest of the rest wins: 90, -1 and 40 give 40.
    if (left >= 0 && (next < 0 || left < next)) next = left;
  }
  return next;
}
