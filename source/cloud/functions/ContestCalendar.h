#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "cloud/Schedule.h"

// Which design contest runs when: one a week, each in another room.
namespace ContestCalendar {

// A week of the calendar, known by its id: "beach_2027_31".
struct Contest {
  Schedule::Day monday;

  std::string Room() const;
  std::string Id() const;
  Schedule::Contest Phase(Schedule::Day day) const;
};

// Each has a twin for testers, whose id ends so.
constexpr std::string_view forTesters = "_test";

std::optional<Contest> On(Schedule::Day day);
// None for an id that no contest ever had. The twin for testers is the same contest.
std::optional<Contest> Find(std::string id);

}  // namespace ContestCalendar
