/*
 * Keeps the advent calendar: which door is today's, which were opened, and what each gives. Init
 * must succeed first; until then no door is offered. Dates from the data file are moved into the
 * current year, and days are indexes from 0 into the list of gifts. Claims are stored in the
 * player's private data as one mark per day plus the time of the last claim, whose year tells
 * whether the marks still count.
 */
#include "events/calendar/CalendarEventManager.h"

#include <exception>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "foundation/DataTexts.h"
#include "foundation/Days.h"
#include "foundation/Outside.h"
#include "foundation/RecordShape.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"

template struct Registered<CalendarEventManager>;

CalendarEventManager& AdventCalendar() { return *Core::Instance()->calendarEventManager; }

namespace {

DateTime ThisYear(DateTime date) {
  return DateTime(outside->now().Year(), date.Month(), date.Day(), date.Hour(), date.Minute(), date.Second());
}

}  // namespace

void CalendarEventManager::CalendarEventData::Describe(Fields& f) {
  f("startDate", startDate)("endDate", endDate)("rewardStr", rewardStr);
}

// A gift that can't be read is found now, not on its day.
void CalendarEventManager::Init() {
  if (initialized) return;
  const auto json = Files::Read(Files::Assets() + "/CalendarEventTesting.txt");
  std::string error = json ? Json::Read(*json, data) : "there is no file";
  try {
    rewards = Utilities::Split(data.rewardStr, "|");
    // The parsed result is thrown away; this pass is only there to let a bad gift throw before the
    // calendar is switched on.
    for (const std::string& reward : rewards) Utilities::ParseRegular(reward);
  } catch (const std::exception& wrong) {
    error = wrong.what();
  }
  if (!error.empty()) return Log::Error("[CalendarEventManager] No calendar: " + error);
  // The number of doors has to be set before the loaded record is adjusted to it, as claims are
  // later looked up by day in that record.
  recordShape->calendarDays = static_cast<int>(rewards.size());
  SaveManager::ModifyLoadedVariables(SaveManager::playerData());
  initialized = true;
}

// --- The days

bool CalendarEventManager::HasStarted() const { return outside->now() >= ThisYear(data.startDate); }
bool CalendarEventManager::HasEnded() const { return outside->now() > ThisYear(data.endDate); }
bool CalendarEventManager::HasUnlocked() const {
  return SaveManager::publicData().currentLevelPlayed >= LEVEL_TO_UNLOCK;
}

bool CalendarEventManager::ShouldShow() {
  const bool isOn = initialized && CurrentRewardIndex() >= 0 && HasUnlocked();
  // The first call of a run shows the calendar even if today's gift was taken. Later calls do so
  // only while today's door is closed.
  if (!isOn || (hasShowedWindow && !IsDoorClosed())) return false;
  return hasShowedWindow = true;
}

int CalendarEventManager::CurrentRewardIndex() const {
  if (!initialized || !HasStarted() || HasEnded()) return -1;
  constexpr double day = 86400;
  // Only the dates count, not the hours. With a start on the 1st, the 5th at 23:00 is four whole
  // days later, which gives index 4.
  const int index = static_cast<int>((outside->now().Date() - ThisYear(data.startDate).Date()) / day);
  // If the span is longer than the list of gifts, the days left over have no door.
  return index < static_cast<int>(rewards.size()) ? index : -1;
}

// What was taken in another year doesn't count.
bool CalendarEventManager::IsClaimed(int day) const {
  PrivateData& player = SaveManager::privateData();
  return player.lastTimeClaimCalendarEvent.Year() == outside->now().Year() && player.calendarEventRewardClaimed.at(day);
}

bool CalendarEventManager::IsDoorClosed() const {
  return CurrentRewardIndex() >= 0 && !IsClaimed(CurrentRewardIndex());
}

// --- The gifts

std::vector<RegularData> CalendarEventManager::Reward(int day) const {
  return Utilities::ParseRegular(rewards.at(day));
}

void CalendarEventManager::Claim(int day, Vector2 worldPosition) {
  // Claiming twice is harmless, which matters because both the door and the closing window call
  // this. The window may also pass -1 when there is no door today.
  if (day < 0 || IsClaimed(day)) return;
  PrivateData& player = SaveManager::privateData();
  const DateTime now = outside->now();
  // Last year's marks must go before the new time is stored, or its year would make them count
  // again.
  if (player.lastTimeClaimCalendarEvent.Year() != now.Year())
    player.calendarEventRewardClaimed.assign(player.calendarEventRewardClaimed.size(), false);

  // The mark and the gift go into one save, so neither is kept without the other.
  const SaveManager::Together together;
  player.calendarEventRewardClaimed[day] = true;
  player.lastTimeClaimCalendarEvent = now;
  SaveManager::SaveGame();
  Utilities::AddRegular(Reward(day), true, worldPosition);
  WrapperClass::LogEvent("Claim AdventCalendar_" + std::to_string(day + 1));
}

bool CalendarEventManager::CanShowBonusAds() const {
  return WrapperClass::IsAdReady(AdsID::Neutral, AdsTarget::CalendarBonus) &&
         Days::IsNewSince(SaveManager::privateData().lastTimeClaimCalendarEventBonusAds);
}

// A film that midnight overtook was the old day's.
void CalendarEventManager::OnRewardVideoWatched(int day) {
  const SaveManager::Together together;
  // The door's own date is stored, not the present time. With a start on the 1st, day 4 is noted
  // as the 5th, so a film that ends after midnight leaves the bonus of the 6th open.
  SaveManager::privateData().lastTimeClaimCalendarEventBonusAds = ThisYear(data.startDate).Date().AddDays(day);
  SaveManager::SaveGame();
  // The gift is booked without being shown; the door shows it once the film's last page is gone.
  Utilities::AddRegular(Reward(day), false);
}
