#include "foundation/Periods.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "engine/Clock.h"
#include "foundation/Days.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"

namespace {

struct Period {
  DateTime PrivateData::* start;
  DateTime PrivateData::* end;
};
constexpr Period periods[]{
    {&PrivateData::infiniteLifeStart, &PrivateData::infiniteLife},
    {&PrivateData::infiniteDrillStartDate, &PrivateData::infiniteDrillEndDate},
    {&PrivateData::infiniteBombStartDate, &PrivateData::infiniteBombEndDate},
    {&PrivateData::infiniteBatteryStartDate, &PrivateData::infiniteBatteryEndDate},
    {&PrivateData::luckyDeal1StartDate, &PrivateData::luckyDeal1EndDate},
    {&PrivateData::luckyDeal2StartDate, &PrivateData::luckyDeal2EndDate},
};

double& MovedBy(const Period& period) {
  std::vector<double>& moved = SaveManager::privateData().movedPeriods;
  moved.resize(std::max(moved.size(), std::size(periods)));
  return moved[static_cast<std::size_t>(&period - periods)];
}

void MovePeriod(const Period& period, double seconds) {
  DateTime &start = SaveManager::privateData().*period.start, &end = SaveManager::privateData().*period.end;
  end = std::max(start, end).AddSeconds(seconds);
  start = start.AddSeconds(seconds);
}

// What begins ahead of now begins now instead. If the clock reaches the old start while it lasts, then this was the
// clock that was wrong, and all is as before.
void CheckPeriod(const Period& period, DateTime now) {
  const DateTime &start = SaveManager::privateData().*period.start, &end = SaveManager::privateData().*period.end;
  double& moved = MovedBy(period);
  if (moved > 0 && now >= start.AddSeconds(moved))
    MovePeriod(period, std::exchange(moved, 0));
  else if (now >= end)
    moved = 0;
  if (start <= now) return;
  moved += start - now;
  MovePeriod(period, now - start);
}

void PutBack(DateTime& start, DateTime now) { start = std::min(start, now); }

template <class Offers>
void PutOffersRight(Offers& offers, DateTime now) {
  for (auto& offer : offers) {
    if constexpr (requires { offer.lastShown; })
      PutBack(offer.lastShown, now);
    else
      PutBack(offer.startDate, now);
  }
}

// An event whose end lies further ahead than any event lasts was begun by a clock that was ahead, and would keep its
// tries and prizes until then. So it ends, but only a day after it was found: it may be this clock that is behind. The
// tasks' track goes on, as if it had begun now.
void EndEvents(PrivateData& player, DateTime now) {
  std::vector<DateTime*> ends{&player.movesCollectorResetDate, &player.vivuzuDediduResetDate,
                              &player.divevidUzaziruvuResetDate, &player.timeToShowFreeDecorPromo};
  if (player.weeklyEventProgress) ends.push_back(&player.weeklyEventProgress->resetDate);
  for (auto& [season, progress] : player.seasonalProgress)
    ends.insert(ends.end(), {&progress.vivuzuDediduSeasonalResetDate, &progress.divevidUzaziruvuSeasonalResetDate});
  DateTime* track = player.taskData ? &player.taskData->mainTaskEndDate : nullptr;
  if (track) ends.push_back(track);
  constexpr int longest = 14;
  std::erase_if(ends, [](const DateTime* end) { return Days::Since(*end) >= -longest; });
  DateTime& since = player.eventsAheadSince;
  if (ends.empty()) return void(since = {});
  if (since.IsUnset() || since > now) since = now;
  if (Days::Since(since) < 1) return;
  for (DateTime* end : ends) *end = end == track ? now.Date().AddDays(longest) : now;
}

}  // namespace

void Periods::Prolong(DateTime PrivateData::* end, double minutes) {
  DateTime& ending = SaveManager::privateData().*end;
  const DateTime now = outside->now();
  const Period& period = *std::ranges::find(periods, end, &Period::end);
  if (ending <= now) {
    SaveManager::privateData().*period.start = ending = now;
    MovedBy(period) = 0;
  }
  ending = ending.AddMinutes(minutes);
  SaveManager::SaveGame();
}

void Periods::PutRight() {
  const DateTime now = outside->now();
  // A clock that stands before all that was played is the one that's wrong.
  if (now < SaveManager::publicData().firstDayPlayed) return;
  for (const Period& period : periods) CheckPeriod(period, now);
  // These two count by the device's clock.
  PutOffersRight(SaveManager::privateData().specialOffers, Clock::UtcNow());
  PutOffersRight(SaveManager::privateData().monthlyPassOffers, Clock::UtcNow());
  PutOffersRight(SaveManager::privateData().cashbackPromoOffer, now);
  EndEvents(SaveManager::privateData(), now);
  PutBack(SaveManager::playerData().freeDecorVisitUploadTime, now);
  SaveManager::SaveGame();
}
