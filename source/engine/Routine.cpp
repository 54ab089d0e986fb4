#include "engine/Routine.h"

#include "engine/Clock.h"

void RoutineStack::WaitFor(Wait kind, double seconds, std::function<bool()> condition) {
  wait = kind;
  frame = Clock::Frame();
  done = std::move(condition);
  if (kind == Wait::GameTime) until = Clock::Time() + seconds;
  if (kind == Wait::RealTime) until = Clock::RealTime() + seconds;
}

bool RoutineStack::WaitIsOver() const {
  switch (wait) {
    case Wait::None:
    case Wait::FrameEnd: return true;
    case Wait::Frame: return Clock::Frame() > frame;
    case Wait::GameTime: return Clock::Frame() > frame && Clock::Time() >= until;
    case Wait::RealTime: return Clock::Frame() > frame && Clock::RealTime() >= until;
    case Wait::Condition:
    case Wait::Running: return done();
  }
  return true;
}

bool RoutineStack::Sleeps() const {
  return (wait == Wait::Frame || wait == Wait::GameTime || wait == Wait::RealTime) && !WaitIsOver();
}
