/*
 * Checks the player's coins and gems against what the game's events report. Two listeners gather
 * reports into a list that belongs to the run, and Check adds them to the balances it remembers,
 * compares the result with the saved balances and empties the list. The listeners are subscribed
 * by the first Check of a run, so changes reported before that are not gathered.
 */
#include "pilot/Books.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "engine/RunState.h"
#include "foundation/CustomData.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusType.h"
#include "foundation/SaveManager.h"

namespace {

struct Entry {
  std::string currency, reason;
  double before = 0, change = 0;
};

// Since the last frame.
RunState<std::vector<Entry>> entries;
RunState<bool> isListening;

void OnAction(GameActionCustomData report) {
  entries->push_back(
      {report.currency_type, report.action_type, report.balance, report.currency_earn - report.currency_spent});
}
void OnGift(FreeCurrencyCustomData report) {
  entries->push_back(
      {report.currency_type, report.collection_type, report.balance, static_cast<double>(report.collection_amount)});
}

// Some changes are reported twice, as a gift and as an action.
double Reported(const std::string& currency) {
  double sum = 0, last = -1;
  for (const Entry& entry : *entries) {
    // An entry with the same starting balance as the last one counted is taken for its double: +5
    // at 100, told twice, adds 5 and not 10.
    if (entry.currency != currency || entry.before == last) continue;
    last = entry.before;
    sum += entry.change;
  }
  return sum;
}

}  // namespace

std::string Books::Check() {
  if (!*isListening) {
    EventBus::Instance().Subscribe<&OnAction>(EventBusType::GAME_ACTION_EVENT);
    EventBus::Instance().Subscribe<&OnGift>(EventBusType::FREE_CURRENCY_EVENT);
    *isListening = true;
  }
  std::string wrong;
  const PrivateData& player = SaveManager::privateData();
  const auto check = [&](const std::string& currency, double balance) {
    const auto known = balances.find(currency);
    // A currency seen for the first time has nothing to compare with and passes.
    const double expected = known == balances.end() ? balance : std::max(known->second + Reported(currency), 0.);
    if (std::abs(expected - balance) > 0.01)
      wrong = currency + " is " + std::to_string(balance) + " in place of " + std::to_string(expected);
    // Taken over even when wrong, so one gap is told once and not in each later frame.
    balances[currency] = balance;
  };
  check("Money", player.totalCoins);
  check("Gem", player.totalGems);
  for (const Entry& entry : *entries)
    if (!wrong.empty()) wrong += "; " + entry.reason + " " + entry.currency + " " + std::to_string(entry.change);
  entries->clear();
  return wrong;
}
