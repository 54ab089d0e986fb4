/*
 * Builds the table that says how the player's record gains, loses and counts a kind of reward.
 * Small makers return a Stock of lambdas for balances, periods, boosters and lives, and
 * OnTheRecord puts them under their RegularType. Callers reach an entry through Stock::Of, by
 * reference, so a manager can replace single operations later. Operations on the record look up
 * SaveManager::privateData() anew at each call instead of holding on to it.
 */
#include "foundation/Stock.h"

#include <algorithm>
#include <cmath>
#include <limits>
#include <map>

#include "engine/Log.h"
#include "engine/RunState.h"
#include "foundation/Outside.h"
#include "foundation/Periods.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"

namespace {

constexpr int maxLives = 5;

// A number of the record, which stops at the greatest one.
template <class Number>
Stock Balance(Number PrivateData::* balance) {
  const auto change = [=](double by) {
    // The sum is made in double, so it can pass the int limit without overflowing and is then cut:
    // 2147483600 plus 100 becomes 2147483647.
    SaveManager::privateData().*balance = static_cast<Number>(
        std::min<double>(SaveManager::privateData().*balance + by, std::numeric_limits<int>::max()));
    SaveManager::SaveGame();
  };
  return {[=](const RegularData& reward) { change(reward.amount); },
          [=](const RegularData& price, const std::string&) { change(-price.amount); },
          [=](const RegularData&) { return static_cast<double>(SaveManager::privateData().*balance); }};
}

// The end of a period, which a reward puts off by some minutes.
Stock Period(DateTime PrivateData::* end) {
  // Only giving is defined here; subtract and owned stay empty, so test them before a call.
  Stock stock;
  stock.add = [=](const RegularData& reward) { Periods::Prolong(end, reward.amount); };
  return stock;
}

Stock Boosters() {
  const auto change = [](const RegularData& booster, int by) {
    int& owned = SaveManager::privateData().currentAmulet.at(booster.idx);
    owned = Utilities::Sum(owned, by);
    SaveManager::SaveGame();
  };
  // A gift counts by its amount, a payment takes one booster for each call.
  return {[=](const RegularData& reward) { change(reward, reward.amount); },
          [=](const RegularData& price, const std::string&) { change(price, -1); },
          [](const RegularData& reward) {
            return static_cast<double>(SaveManager::privateData().currentAmulet.at(reward.idx));
          }};
}

Stock Lives() {
  Stock stock = Balance(&PrivateData::lives);
  stock.add = [](const RegularData& reward) {
    int& lives = SaveManager::privateData().lives;
    // The limit stops gifts but takes nothing away: 4 lives plus 3 make 5, while 7 plus 1 stay 7.
    lives = std::max(lives, std::min(Utilities::Sum(lives, reward.amount), maxLives));
  };
  stock.subtract = nullptr;
  return stock;
}

Stock InfiniteLife() {
  Stock stock = Period(&PrivateData::infiniteLife);
  stock.owned = [](const RegularData&) {
    // Whole minutes, cut toward zero: 150 seconds left count as 2, and a period that has ended
    // gives zero or less.
    return std::trunc((SaveManager::privateData().infiniteLife - outside->now()) / 60);
  };
  return stock;
}

// Kept until the weekend event can take them.
void AddPendingBypass(const RegularData& reward) {
  SaveManager::privateData().pendingBypass = Utilities::Sum(SaveManager::privateData().pendingBypass, reward.amount);
  SaveManager::SaveGame();
}

void ReplaceNoAds(const RegularData& reward) {
  // Counts from now and drops what was left: with 10 days to go, a gift of 3 leaves 3.
  SaveManager::privateData().temporaryNoAdsEndDate = outside->now().AddDays(reward.amount);
  SaveManager::SaveGame();
}

void RefuseDailyReward(const RegularData&) {
  Log::Warning("[Rewards] Daily rewards are granted by the purchase of the monthly pass");
}

std::map<RegularType, Stock> OnTheRecord() {
  return {
      {RegularType::Money, Balance(&PrivateData::totalCoins)},
      {RegularType::Gem, Balance(&PrivateData::totalGems)},
      {RegularType::SeasonalCurrency, Balance(&PrivateData::totalSeasonalCurrency)},
      {RegularType::Amulet, Boosters()},
      {RegularType::Lives, Lives()},
      {RegularType::InfiniteLife, InfiniteLife()},
      {RegularType::InfiniteDrill, Period(&PrivateData::infiniteDrillEndDate)},
      {RegularType::InfiniteBomb, Period(&PrivateData::infiniteBombEndDate)},
      {RegularType::InfiniteBattery, Period(&PrivateData::infiniteBatteryEndDate)},
      {RegularType::EventBypass, {.add = AddPendingBypass}},
      {RegularType::NoAds, {.add = ReplaceNoAds, .isSilent = true}},
      {RegularType::DailyReward, {.add = RefuseDailyReward, .isSilent = true}},
  };
}

struct Stocks {
  std::map<RegularType, Stock> all = OnTheRecord();
};
RunState<Stocks> stocks;

}  // namespace

// A type that isn't in the table gets an entry with empty functions, as operator[] adds it.
Stock& Stock::Of(RegularType type) { return stocks->all[type]; }
