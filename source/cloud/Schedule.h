#pragma once

#include <chrono>
#include <cstdint>
#include <optional>
#include <string>

// The calendar of all that comes and goes by itself, for any year: seasons, tournaments, contests, news.
// Days are UTC. Below a hundred levels won a player never meets four events on a day, and from fifty on
// never none. What lies in the cloud about them is written by features, each day anew (EachDay.h).
namespace Schedule {

using Day = std::chrono::sys_days;

Day DayOf(std::int64_t milliseconds);  // since 1970
std::int64_t Start(Day day);           // its first moment, in milliseconds since 1970
std::string Text(Day day);             // the same, as in "2026-12-25T00:00:00Z"

// From the first day up to, but without, `end`.
struct Days {
  Day first, end;
  bool Has(Day day) const { return first <= day && day < end; }
};

// The season whose record the cloud shows: from the day before it until the next one's comes, so that
// whoever comes back late is still led out of its room.
Days Season(Day day);
// Counts the days since 1970 up to the one on which that record last came or began: it only grows.
int SeasonVersion(Day day);
bool IsInSeason(Day day);
bool IsAdvent(Day day);

// The tournament that runs on that day; the next one when none does.
Days Tournament(Day day);

enum class Contest { None, Furnish, Vote, Prize };
// A week from each Monday, unless December or a season touches it.
Contest ContestOn(Day day);

// The days of the news that are shown, if there are any: one a month, but none in December.
std::optional<Days> News(Day day);

Day Monday(Day day);  // of the same week

}  // namespace Schedule
