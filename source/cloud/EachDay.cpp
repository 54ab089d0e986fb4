#include "cloud/EachDay.h"

#include <map>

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
  found->second({call, today});
}

}  // namespace

EachDay::EachDay(const char* name, Run run) { AllOfEachDay()[name] = run; }

void EachDay::Begin(const Work& work) {
  for (const auto& [name, run] : AllOfEachDay()) day.Plan(work, name, work.now);
}
