/*
 * Starts, ends and measures cooldowns, and turns the time left into text. All methods work on the
 * one list in the player's private data, and those that start, end or move a cooldown save the
 * game afterwards. Lookups go through Find, which may also correct a start date. No end is stored:
 * End works it out from start and duration each time, and GetCooldown compares it with the current
 * time.
 */
#include "foundation/CooldownManager.h"

#include <algorithm>
#include <cmath>

#include "engine/Classes.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/SaveManager.h"

template struct Registered<CooldownManager>;

namespace {

constexpr std::int64_t minute = 60, hour = 60 * minute, day = 24 * hour;

std::vector<CooldownData>& All() { return SaveManager::privateData().cooldowns; }

// The pointer leads into the vector, so use it before anything is added or erased. A lookup can
// write too: a start that lies ahead of now is pulled back to now.
CooldownData* Find(CooldownID id) {
  const auto found = std::find_if(All().begin(), All().end(), [id](const CooldownData& one) { return one.id == id; });
  if (found == All().end()) return nullptr;
  // The clock was ahead when it started, and has been put right.
  found->startDate = std::min(found->startDate, outside->now());
  return &*found;
}

std::string Text(CooldownID id) { return std::to_string(static_cast<int>(id)); }

// The negative lengths are marks, not minutes, and must be sorted out before the sum at the end.
// Comparing floats exactly works because -1 and -2 are held without rounding.
DateTime End(const CooldownData& cooldown) {
  const DateTime start = cooldown.startDate;
  if (cooldown.duration == CooldownManager::DAILY_COOLDOWN) return start.Date().AddDays(1);
  // Going to the first before adding a month avoids days that the next month lacks: a start on 31
  // January becomes 1 January, then 1 February.
  if (cooldown.duration == CooldownManager::MONTHLY_COOLDOWN)
    return DateTime(start.Year(), start.Month(), 1).AddMonths(1);
  return start.AddSeconds(cooldown.duration * 60);
}

}  // namespace

void CooldownManager::StartCooldown(CooldownID id, float duration) {
  Log::Debug("Start Cooldown: " + Text(id));
  const DateTime now = outside->now();
  CooldownData* cooldown = Find(id);
  // A known id keeps its entry and is overwritten below, so a restart adds no second one.
  if (!cooldown) cooldown = &All().emplace_back(CooldownData{id});
  const bool isByCalendar = duration == DAILY_COOLDOWN || duration == MONTHLY_COOLDOWN;
  cooldown->startDate = isByCalendar ? now.Date() : now;
  cooldown->duration = duration;
  SaveManager::SaveGame();
}

void CooldownManager::EndCooldown(CooldownID id) {
  std::erase_if(All(), [id](const CooldownData& one) { return one.id == id; });
  SaveManager::SaveGame();
}

void CooldownManager::SetCooldownStartTime(CooldownID id, DateTime time) {
  Log::Debug("Set CD start time: " + Text(id) + " to " + time.Iso());
  // An unknown id changes nothing. A time ahead of now lasts only until the next lookup, as Find
  // pulls it back.
  if (CooldownData* cooldown = Find(id)) cooldown->startDate = time;
  SaveManager::SaveGame();
}

double CooldownManager::GetCooldown(CooldownID id, bool force) {
  // -1 keeps "unknown" apart from "over"; IsOnCooldown answers false for both.
  if (!force && !outside->isServerTimeKnown()) return -1;
  const CooldownData* cooldown = Find(id);
  // Rounded up, so 0.2 seconds left still count as 1 and 0 appears only once the end is reached.
  return cooldown ? std::max(0., std::ceil(End(*cooldown) - outside->now())) : 0;
}

float CooldownManager::GetTotalCooldown(CooldownID id) {
  const CooldownData* cooldown = Find(id);
  return cooldown ? cooldown->duration * 60 : 0;
}

DateTime CooldownManager::GetStartTime(CooldownID id) {
  const CooldownData* cooldown = Find(id);
  return cooldown ? cooldown->startDate : DateTime::Epoch();
}

std::string CooldownManager::GetCooldownString(CooldownID id, bool force) {
  return GetCooldownTextFromTimeLeft(GetCooldown(id, force));
}

std::string CooldownManager::GetCooldownTextFromTimeLeft(double seconds, bool shortened) {
  struct Form {
    std::int64_t unit;  // used from one of these on
    std::int64_t next;  // the smaller unit beside it
    const char* key;
    const char* fallback;
  };
  static constexpr Form forms[] = {
      {day, hour, "_d_h", "(x)d (y)h"}, {hour, minute, "_h_m", "(x)h (y)m"}, {minute, 1, "_m_s", "(x)m (y)s"}};

  // Rounding to milliseconds before the cut absorbs tiny float errors: 59.9999 becomes 60, while
  // 59.4 becomes 59.
  const auto left = static_cast<std::int64_t>(std::round(seconds * 1000) / 1000);
  const std::string key = shortened ? "cooldown" : "cooldown_long";
  // The greatest unit that fits wins and anything below its neighbour is dropped: 93784 seconds
  // are 1 day, and the remaining 7384 / 3600 gives 2, so "1d 2h".
  for (const Form& form : forms) {
    if (left < form.unit) continue;
    std::string text = outside->translate(key + form.key, form.fallback);
    text = Utilities::Replace(text, "(x)", std::to_string(left / form.unit));
    return Utilities::Replace(text, "(y)", std::to_string(left % form.unit / form.next));
  }
  return Utilities::Replace(outside->translate(key + "_s", "(x)s"), "(x)", std::to_string(left));
}

std::string CooldownManager::GetPeriodText(double seconds) {
  const auto all = static_cast<std::int64_t>(seconds);
  // Round means that the second unit would read 0. 7200 seconds leave nothing after 2 hours and
  // take the short form; 5400 leave 1800, at least a minute, and become "1h 30m".
  const bool isRound = all >= day ? all % day < hour : all >= hour ? all % hour < minute : all % minute == 0;
  return isRound ? Utilities::GetDurationText(seconds / minute) : GetCooldownTextFromTimeLeft(seconds);
}

void CooldownManager::ClearUnusedCooldowns() {
  Log::Debug("Clear Unused Cooldowns!");
  std::erase_if(All(), [this](const CooldownData& one) {
    const auto& kept = excludedFromClearUnused;
    // Forced, because an unknown server time would otherwise give -1, which counts as over here
    // and would drop running cooldowns.
    return std::find(kept.begin(), kept.end(), one.id) == kept.end() && GetCooldown(one.id, true) <= 0;
  });
  Log::Debug("Total Cooldown save data: " + std::to_string(All().size()));
  for (const CooldownData& one : All())
    Log::Debug("id: " + Text(one.id) + ", startDate: " + one.startDate.Iso() +
               ", duration: " + types::WriteNumber(one.duration));
}
