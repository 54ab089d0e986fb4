/*
 * Shifts the game's clock by a number of minutes that is kept in the save. PutForward adds to it,
 * Reset puts it back to 0 and moves the events' dates to the present, and Text takes it off the
 * game's time again to find the real one.
 */
#include "developer/DeveloperClock.h"

#include <array>

#include "engine/Fields.h"
#include "events/leveloftheday/LevelOfTheDay.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/SaveManager.h"
#include "shell/TimeManager.h"

namespace {

// Indexed by DayOfWeek, so Sunday has to be 0.
constexpr std::array weekdays{"Sunday", "Monday", "Tuesday", "Wednesday", "Thursday", "Friday", "Saturday"};

std::string DateText(DateTime date) {
  // The sample's size less its closing zero is 19, so the text ends with the seconds.
  return date.Iso().substr(0, sizeof "2026-12-25T12:00:00" - 1) + ", " + weekdays.at(date.DayOfWeek());
}

void ResetEvents(PrivateData& player, DateTime now) {
  player.vivuzuDediduResetDate = player.divevidUzaziruvuResetDate = now;
  player.movesCollectorResetDate = player.levelofthedayStartEventDate = now;
  if (player.weeklyEventProgress) player.weeklyEventProgress->resetDate = now;
  LevelOfTheDay::Instance().ResetEvent(true);
  const SeasonalManager& season = Season();
  // Without a season there is no progress whose dates could be moved.
  if (!season.isAnySeasonAvailable()) return;
  SeasonalProgress& progress = player.seasonalProgress[season.currentSeasonType];
  progress.divevidUzaziruvuSeasonalResetDate = progress.vivuzuDediduSeasonalResetDate = now;
}

}  // namespace

void DeveloperClock::PutForward(std::int64_t minutes) {
  // Adds to what is there: 60 and then 30 make 90. A negative number turns the clock back.
  SaveManager::playerData().addedTime += minutes;
  SaveManager::SaveGame();
  ServerClock().CheckDay();
}

void DeveloperClock::Reset() {
  PlayerData& player = SaveManager::playerData();
  // Must come before the time is read below, or the events would get the shifted date.
  player.addedTime = 0;
  ResetEvents(player.privateData, ServerClock().ServerTime());
  SaveManager::SaveGame();
}

std::string DeveloperClock::Text() {
  const auto minutes = static_cast<double>(SaveManager::playerData().addedTime);
  const DateTime now = ServerClock().ServerTime();
  // With 90 minutes added, the real date lies 90 minutes before the cheat date, and the difference
  // is 1.5 hours.
  return "Real Date = " + DateText(now.AddMinutes(-minutes)) + "\nCheat Date = " + DateText(now) +
         "\nDiff = " + types::WriteNumber(minutes / 60) + " Hour";
}
