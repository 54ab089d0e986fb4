/*
 * Counts the weekend tokens in the player's record and refills them by time. Spending the last one
 * can start the clock and mark the trail for its fallback; a recharge, whether won, given or
 * timed, takes that mark away. Without a weekend record the count reads as 0 and recharges do
 * nothing.
 */
#include "events/weekend/EventBypass.h"

#include <algorithm>
#include <utility>

#include "events/weekend/WeeklyEvent.h"
#include "foundation/Outside.h"
#include "foundation/RegularData.h"
#include "foundation/SaveManager.h"
#include "foundation/Stock.h"

int EventBypass::CurrentBypass() const {
  return SaveManager::privateData().weeklyEventProgress ? SaveManager::privateData().weeklyEventProgress->currentBypass
                                                        : 0;
}

void EventBypass::RechargeBypass(int count) {
  if (count <= 0 || !SaveManager::privateData().weeklyEventProgress) return;
  WeeklyEventProgress& progress = WeeklyEvent::Progress();
  // There's no upper limit here: a refill by time comes at 0 and gives 5, but gifts may bring the
  // count above MaxBypass.
  progress.currentBypass += count;
  progress.lastTimeCharged = outside->now();
  progress.lastByPassOnHold = false;
  SaveManager::SaveGame();
}

void EventBypass::ReduceBypass(int count, bool shouldUpdateChargeTime) {
  // Taking 3 from 1 leaves 0. Taking from 0 changes nothing, so the clock isn't started again.
  const int left = std::max(CurrentBypass() - count, 0);
  if (left >= CurrentBypass()) return;
  WeeklyEventProgress& progress = WeeklyEvent::Progress();
  progress.currentBypass = left;
  if (left == 0 && shouldUpdateChargeTime) {
    progress.lastTimeCharged = outside->now();
    progress.lastByPassOnHold = true;
  }
  SaveManager::SaveGame();
}

double EventBypass::GetChargeTimeLeft() const {
  return WeeklyEvent::Progress().lastTimeCharged.AddSeconds(ChargeCooldown) - outside->now();
}

void EventBypass::UpdateView() {
  if (!SaveManager::privateData().weeklyEventProgress || CurrentBypass() > 0) return;
  // A clock that was ahead and has been put right counts as now.
  DateTime& charged = WeeklyEvent::Progress().lastTimeCharged;
  charged = std::min(charged, outside->now());
  if (GetChargeTimeLeft() <= 0) RechargeBypass(MaxBypass);
}

void EventBypass::Begin() {
  const auto keepForLater = Stock::Of(RegularType::EventBypass).add;
  static RunState<bool> hasBegun;
  // Wrapped once a run, or the handler would wrap itself deeper with each visit.
  if (!std::exchange(*hasBegun, true))
    Stock::Of(RegularType::EventBypass).add = [keepForLater](const RegularData& reward) {
      WeeklyEvent::Instance().ShouldShowWindow() ? Instance().RechargeBypass(reward.amount) : keepForLater(reward);
    };
  // The refill by time comes first: 2 waiting gifts added to 0 would make UpdateView return early,
  // leaving 2 instead of 7.
  UpdateView();
  if (SaveManager::privateData().pendingBypass <= 0 || !WeeklyEvent::Instance().ShouldShowWindow()) return;
  const SaveManager::Together together;
  RechargeBypass(std::exchange(SaveManager::privateData().pendingBypass, 0));
}
