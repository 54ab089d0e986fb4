#pragma once

#include "cloud/Schedule.h"
#include "cloud/Work.h"

// Work that the cloud does when it starts, when its clock was put back, and again with each new day (UTC): above all
// the settings that follow its calendar, Schedule.h. One object for each, in the file of its topic in functions/:
//   const EachDay news("news", [](const EachDay::Call& call) { call.Write(RecordsOf(call.today)); });
// Write what holds on that day, whatever was written before: days on which nobody played are left out.
class EachDay {
 public:
  struct Call : Work {
    const Schedule::Day today;
    const bool wasAhead;  // the clock, until it was put right just now
  };
  using Run = void (*)(const Call&);

  EachDay(const char* name, Run run);

  // For the cloud, at its start and when its clock was put back.
  static void Begin(const Work& work);
};
