/*
 * Sets and tests the alarm of a routine stack: WaitFor notes the frame and end time, WaitIsOver
 * compares them with the clock.
 */
#include "engine/Routine.h"

#include "engine/Clock.h"

Alarm::Now::Now() : frame(Clock::Frame()), time(Clock::Time()), realTime(Clock::RealTime()) {}

void RoutineStack::WaitFor(Alarm::Kind kind, double seconds, std::function<bool()> condition) {
  alarm = {kind, Clock::Frame(), 0};
  if (kind == Alarm::Kind::GameTime) alarm.until = Clock::Time() + seconds;
  if (kind == Alarm::Kind::RealTime) alarm.until = Clock::RealTime() + seconds;
  done = std::move(condition);
}

bool RoutineStack::WaitIsOver() const {
  if (alarm.kind == Alarm::Kind::None || alarm.kind == Alarm::Kind::FrameEnd) return true;
  if (alarm.kind == Alarm::Kind::Frame) return Clock::Frame() > alarm.frame;  // by far the most frequent
  // Running alarms never sleep, so their condition is asked even in the frame in which the wait
  // began.
  return !alarm.Sleeps(Alarm::Now()) && (!done || done());
}
