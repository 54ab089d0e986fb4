/*
 * Checks the calendar of events by walking through it day by day. The first case draws whole
 * months as text and compares them with a plan, the second tests rules that must hold on each day
 * of ten years, and the third pins down when the version of a season's record changes.
 */
#include <utility>
#include <vector>

#include "Testing.h"
#include "cloud/Schedule.h"

using namespace std::chrono;

// f, v, p: a contest's days to furnish, to vote and to claim; a: advent; s: season; large: with news.
TEST_CASE("The calendar has the planned days") {
  // A contest takes seven days from Monday: three f, two v, two p. In these months news begins on
  // the third Tuesday and lasts seven days, so it reaches into the next contest's first day.
  const std::vector<std::pair<Schedule::Day, std::string>> months = {
      {2026y / November / 1, "pfffvvppfffvvppfFFVVPPFffvvpp."},
      {2026y / December / 1, "aaaaaaaaaaaaaaaaaaaaaaaasssssss"},
      {2027y / January / 1, "sssssss...fffvvppfFFVVPPFffvvpp"},
      {2027y / February / 1, "fffvvppfffvvppfFFVVPPFffvvpp"},
      {2027y / August / 1, "pfffvvppfffvvppfFFVVPPFffvvppff"},
      {2027y / November / 1, "fffvvppfffvvppfFFVVPPFffvvpp.."},
      {2027y / December / 1, "aaaaaaaaaaaaaaaaaaaaaaaasssssss"},
      {2028y / January / 1, "sssssss..fffvvppfFFVVPPFffvvppf"},
  };
  for (const auto& [first, wanted] : months) {
    std::string found;
    // The length of the plan sets how many days are walked.
    for (Schedule::Day day = first; found.size() < wanted.size(); day += days(1)) {
      const Schedule::Contest contest = Schedule::ContestOn(day);
      // None is sorted out first, so the question mark is never picked.
      const char letter = contest != Schedule::Contest::None ? "?fvp"[static_cast<int>(contest)]
                          : Schedule::IsInSeason(day)        ? 's'
                          : Schedule::IsAdvent(day)          ? 'a'
                                                             : '.';
      // News turns the letter into a capital. On a day without events it would turn the dot into
      // another character, and the comparison would fail.
      found += static_cast<char>(Schedule::News(day) ? letter - 'a' + 'A' : letter);
    }
    CHECK(found == wanted);
  }
}

TEST_CASE("In ten years no day has more than three events, and none has nothing") {
  int version = 0;
  for (Schedule::Day day = 2026y / December / 1; day < Schedule::Day(2036y / December / 1); day += days(1)) {
    const weekday today = day;
    const bool isWeekend = today == Friday || today == Saturday || today == Sunday;
    // Each condition adds 0 or 1. Friday counts twice by itself, which leaves room for one more
    // event.
    const int events = isWeekend + (today == Friday) + (today == Wednesday || today == Thursday) +
                       Schedule::Tournament(day).Has(day) + (Schedule::ContestOn(day) != Schedule::Contest::None) +
                       Schedule::IsAdvent(day) + Schedule::IsInSeason(day);
    CHECK(events >= 1);
    CHECK(events <= 3);
    // Compared with the day before, so the version may stay or rise but never fall.
    CHECK(Schedule::SeasonVersion(day) >= version);
    version = Schedule::SeasonVersion(day);
    CHECK(Schedule::DayOf(Schedule::Start(day)) == day);
    // One unit before its start still belongs to the previous day, so days meet without gap or
    // overlap.
    CHECK(Schedule::DayOf(Schedule::Start(day) - 1) == day - days(1));
  }
}

TEST_CASE("A season's record comes a day before it and stays for a year") {
  // The version changes on December 24 and again on the 25th, from 20811 to 20812, then holds
  // until the next December 23.
  const std::vector<std::pair<Schedule::Day, int>> versions = {{2026y / December / 23, 20447},
                                                               {2026y / December / 24, 20811},
                                                               {2026y / December / 25, 20812},
                                                               {2027y / December / 23, 20812}};
  for (const auto& [day, version] : versions) CHECK(Schedule::SeasonVersion(day) == version);
  // In June the season is still the one that began the December before.
  CHECK(Schedule::Season(2027y / June / 1).first == Schedule::Day(2026y / December / 25));
}
