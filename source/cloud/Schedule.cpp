/*
 * Works out each event from the given day alone, with nothing stored, so the same day always gives
 * the same answer. Monday anchors what goes by weeks, Season what goes by years.
 */
#include "cloud/Schedule.h"

#include <array>
#include <cstdio>

using namespace std::chrono;

namespace {

int YearOf(Schedule::Day day) { return static_cast<int>(year_month_day(day).year()); }
bool IsDecember(Schedule::Day day) { return year_month_day(day).month() == December; }

}  // namespace

Schedule::Day Schedule::DayOf(std::int64_t time) { return floor<days>(sys_time<milliseconds>(milliseconds(time))); }

std::int64_t Schedule::Start(Day day) { return milliseconds(day.time_since_epoch()).count(); }

std::string Schedule::Text(Day day) {
  const year_month_day date = day;
  char text[32];
  std::snprintf(text, sizeof text, "%04d-%02u-%02uT00:00:00Z", static_cast<int>(date.year()),
                static_cast<unsigned>(date.month()), static_cast<unsigned>(date.day()));
  return text;
}

// The difference of weekdays is 0 to 6, so a Sunday goes back six days.
Schedule::Day Schedule::Monday(Day day) { return day - (weekday(day) - std::chrono::Monday); }

// --- Seasons

Schedule::Days Schedule::Season(Day day) {
  // On 23 December 2026 this is still 25 December 2025 to 8 January 2026; a day later it's the
  // next one.
  const int shown = day >= Day(year(YearOf(day)) / December / 24) ? YearOf(day) : YearOf(day) - 1;
  return {year(shown) / December / 25, year(shown + 1) / January / 8};
}

int Schedule::SeasonVersion(Day day) {
  const Day first = Season(day).first;
  // Two values a season: the 24th's number on the eve, and one more from the 25th on.
  return static_cast<int>((day >= first ? first : first - days(1)).time_since_epoch().count());
}

bool Schedule::IsInSeason(Day day) { return Season(day).Has(day); }

bool Schedule::IsAdvent(Day day) { return IsDecember(day) && year_month_day(day).day() <= std::chrono::day(24); }

// --- What comes each week or month

Schedule::Days Schedule::Tournament(Day day) {
  const Day monday = Monday(day), first = day < monday + days(2) ? monday : monday + days(7);
  return {first, first + days(2)};
}

Schedule::Contest Schedule::ContestOn(Day day) {
  using enum Contest;
  constexpr std::array phases{Furnish, Furnish, Furnish, Vote, Vote, Prize, Prize};
  const Day monday = Monday(day);
  // The whole week is tested, so no contest breaks off: the week of 30 November 2026 has none
  // because its Tuesday is in December.
  for (Day each = monday; each < monday + days(7); each += days(1))
    if (IsDecember(each) || IsInSeason(each)) return None;
  return phases[static_cast<std::size_t>((day - monday).count())];
}

std::optional<Schedule::Days> Schedule::News(Day day) {
  const year_month_day date = day;
  // The third Tuesday is the 21st at the latest, so the seven days never reach into another month.
  const Day first = date.year() / date.month() / Tuesday[3];
  const Days shown{first, first + days(7)};
  return !IsDecember(day) && shown.Has(day) ? std::optional(shown) : std::nullopt;
}
