/*
 * Runs the registered functions through one kind of due work, with a function's name as the key:
 * each run first plans the next for the start of tomorrow, and Begin plans all of them for now.
 */
#include "cloud/EachDay.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>

#include "cloud/DueWork.h"

namespace {

std::map<std::string, EachDay::Run>& AllOfEachDay() {
  static std::map<std::string, EachDay::Run> all;
  return all;
}

void Do(const DueWork::Call& call);
const DueWork day("day", &Do);

void Do(const DueWork::Call& call) {
  const auto found = AllOfEachDay().find(call.key);
  if (found == AllOfEachDay().end()) return;
  const Schedule::Day today = Schedule::DayOf(call.now);
  day.Plan(call, call.key, Schedule::Start(today + std::chrono::days(1)));
  found->second({call, today, call.details == true});
}

}  // namespace

EachDay::EachDay(const char* name, Run run) { AllOfEachDay()[name] = run; }

void EachDay::Begin(const Work& work) {
  const std::int64_t tomorrow = Schedule::Start(Schedule::DayOf(work.now) + std::chrono::days(1));
  // Do plans no later than tomorrow's start, so a later time shows that the clock was ahead. This
  // has to be asked before the loop below replaces the times.
  const bool wasAhead = std::ranges::any_of(AllOfEachDay(), [&](const auto& each) {
    const std::int64_t planned = day.TimeOf(work, each.first);
    return planned > tomorrow && planned != Agenda::never;
  });
  for (const auto& [name, run] : AllOfEachDay()) day.Plan(work, name, work.now, wasAhead);
  if (wasAhead) DueWork::PutRight(work);
}
