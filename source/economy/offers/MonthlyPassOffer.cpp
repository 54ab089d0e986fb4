/*
 * Runs the sale of the monthly pass from one saved record and carries out its purchase. Init must
 * come before a purchase, since it registers both Give and the listener: Give sends the purchase
 * event, and OnBought takes that event to end the sale and set the time without ads. isActive
 * isn't saved; CheckForOfferToActivate works it out again from the record.
 */
#include "economy/offers/MonthlyPassOffer.h"

#include <algorithm>

#include "economy/offers/OfferPeriod.h"
#include "economy/offers/SpecialOfferManager.h"
#include "economy/shop/IAPManager.h"
#include "economy/shop/ShopData.h"
#include "engine/Clock.h"
#include "foundation/BalanceReport.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusType.h"
#include "foundation/Outside.h"
#include "foundation/Requirements.h"
#include "foundation/RewardTexts.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"

namespace {

// What each day brings, and on how many days.
RegularData Reward(const ShopDataRow& pass) { return Utilities::ParseRegular(pass.Items).at(0); }

// The daily rewards and the sale itself hear of it by the event.
void Give(const ShopDataRow& pass) {
  // Read ahead of the event, so that the report holds the count the daily rewards had without this
  // purchase.
  const auto running = SaveManager::privateData().dailyRewards.find(pass.Id);
  const BalanceReport report{
      .currency = pass.Id,
      .before = running != SaveManager::privateData().dailyRewards.end() ? running->second.count : 0.,
      .level = SaveManager::publicData().currentLevelPlayed,
      .price = pass.Price};
  const RegularData daily = Reward(pass);
  EventBus::Instance().TriggerEvent(
      EventBusType::BUY_MONTHLY_PASS,
      EventBusData::DailyRewardData{pass.Id, pass.Id, daily.amount, daily.additionalData});
  report.SendAction("payment");
}

bool IsOneRunning() {
  return std::ranges::any_of(SaveManager::privateData().purchasedIAPs, [](const IAPPurchaseData& purchase) {
    // A pass blocks the next sale for 30 days from its purchase, to the same time of day.
    return purchase.id == MonthlyPassOffer::GetDataRow().Id && outside->now() < purchase.purchaseDate.AddDays(30);
  });
}

}  // namespace

void MonthlyPassOffer::Init(IAPManager& purchases) {
  EventBus::Instance().Subscribe<&MonthlyPassOffer::OnBought>(EventBusType::BUY_MONTHLY_PASS);
  purchases.GrantWith(GetDataRow().Id, Give);
}

const ShopDataRow& MonthlyPassOffer::GetDataRow() { return *ShopData::Find("monthly_pass"); }

void MonthlyPassOffer::CheckForOfferToActivate() {
  const int room = CurrentRoom();
  // ValidateOffer comes last because it can write a record or restart the sale.
  if (!SpecialOffers().currentActiveOffer && Utilities::CheckRequirements(room, GetDataRow().Requirement) &&
      !IsOneRunning())
    ValidateOffer();
}

void MonthlyPassOffer::ValidateOffer() {
  std::vector<SpecialOffer>& saved = SaveManager::privateData().monthlyPassOffers;
  if (saved.empty()) {
    // The first sale starts now, so the check below finds its whole duration left.
    saved.push_back({.offerID = GetDataRow().Id, .lastShown = Clock::UtcNow()});
    SaveManager::SaveGame();
  }
  isActive = OfferPeriod::RunsOrRestarts(saved.front(), GetDataRow());
}

double MonthlyPassOffer::GetOfferTimeLeft() {
  const std::vector<SpecialOffer>& saved = SaveManager::privateData().monthlyPassOffers;
  const double left = saved.empty() ? 0 : OfferPeriod::TimeLeft(saved.front(), GetDataRow());
  // Asking for the time also ends the sale; it can't begin one here, even when time is left.
  isActive = isActive && left > 0;
  return std::max(left, 0.);
}

void MonthlyPassOffer::OnBought(EventBusData::DailyRewardData pass) {
  if (pass.shopProductID == GetDataRow().Id) Instance().BoughtOffer();
}

// The next sale begins anew.
void MonthlyPassOffer::BoughtOffer() {
  // Without a record the next sale skips the rest, and IsOneRunning is what holds it back.
  SaveManager::privateData().monthlyPassOffers.clear();
  SaveManager::privateData().temporaryNoAdsEndDate = outside->now().AddDays(Reward(GetDataRow()).amount);
  SaveManager::SaveGame();
  isActive = false;
  WrapperClass::LogEvent("buy_monthlypass", {{"Id", GetDataRow().Id}});
}
