/*
 * Derives all of a contest from its Monday, so the calendar needs no stored state. On goes from a
 * day to its contest; Find goes from an id back to a Monday and lets Id confirm it.
 */
#include "cloud/functions/ContestCalendar.h"

#include <array>
#include <cstdio>

using namespace std::chrono;

namespace ContestCalendar {

std::string Contest::Room() const {
  // Another order or number of rooms changes the ids of past contests, which Find then refuses.
  constexpr std::array rooms{"beach", "attic", "greenhouse"};  // take turns
  return rooms[static_cast<std::size_t>(monday.time_since_epoch() / weeks(1)) % rooms.size()];
}

// The year and the number of the week are those of its Thursday.
std::string Contest::Id() const {
  const year_month_day thursday = monday + days(3);
  // Monday 30 December 2024 has its Thursday on 2 January 2025: 1 / 7 + 1 makes week 1 of 2025.
  const auto week = (Schedule::Day(thursday) - Schedule::Day(thursday.year() / January / 1)) / weeks(1) + 1;
  return Room() + "_" + std::to_string(static_cast<int>(thursday.year())) + "_" + std::to_string(week);
}

Schedule::Contest Contest::Phase(Schedule::Day day) const {
  if (day >= monday + days(7)) return Schedule::Contest::Prize;  // also afterwards
  return day < monday ? Schedule::Contest::None : Schedule::ContestOn(day);
}

std::optional<Contest> On(Schedule::Day day) {
  if (Schedule::ContestOn(day) == Schedule::Contest::None) return {};
  return Contest{Schedule::Monday(day)};
}

std::optional<Contest> Find(std::string id) {
  if (id.ends_with(forTesters)) id.resize(id.size() - forTesters.size());
  int inYear, week;
  if (std::sscanf(id.c_str(), "%*[a-z]_%4d_%2d", &inYear, &week) != 2) return {};
  const Schedule::Day inFirstWeek = year(inYear) / January / 4;
  const Contest contest{Schedule::Monday(inFirstWeek) + days(7 * (week - 1))};
  // The scan accepts a wrong room, a week 99 or trailing text; comparing with Id refuses them.
  return contest.Id() == id && On(contest.monday) ? std::optional(contest) : std::nullopt;
}

}  // namespace ContestCalendar
