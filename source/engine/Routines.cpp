#include "engine/Routines.h"

#include <vector>

#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/RunState.h"

struct RunningRoutine::Started {
  Ref<Component> host;
  Routine<> routine;
  bool isStepping = false;
  bool stopped = false;

  // A routine that is stopped while it runs, by itself or by what it calls, outlives that step.
  void Stop() {
    stopped = true;
    if (!isStepping) routine = {};
  }

  void Step() {
    isStepping = true;
    bool goesOn = false;
    Guard(host, "routine", [&] { goesOn = routine.Step(); });
    isStepping = false;
    if (!goesOn || stopped) Stop();
  }
};

namespace {

using StartedList = std::vector<std::shared_ptr<RunningRoutine::Started>>;
RunState<StartedList> all;

// Routines that wait for a running one go on in the frame in which it ends, so after each pass the
// waiting ones are asked again until none ended.
void StepWhere(const std::function<bool(const RoutineStack&)>& isDue) {
  bool someEnded = true;
  for (bool first = true; someEnded; first = false) {
    someEnded = false;
    const std::size_t count = all->size();  // those started meanwhile had their first step already
    for (std::size_t i = 0; i < count; ++i) {
      RunningRoutine::Started& started = *(*all)[i];
      if (started.stopped || started.isStepping) continue;
      const RoutineStack& stack = *started.routine.Stack();
      if (!started.host) started.Stop();
      else if (stack.Sleeps() || !(first ? isDue(stack) : stack.wait == RoutineStack::Wait::Running)) continue;
      else {
        const auto kept = (*all)[i];
        kept->Step();
        someEnded |= kept->stopped;
      }
    }
  }
  std::erase_if(*all, [](const auto& started) { return started->stopped; });
}

}  // namespace

bool RunningRoutine::Done() const { return !started || started->stopped || !started->host; }

void RunningRoutine::Stop() {
  if (started) started->Stop();
}

namespace Routines {

RunningRoutine Start(Component* host, Routine<> routine) {
  const auto started = std::make_shared<RunningRoutine::Started>();
  started->host = host;
  started->routine = std::move(routine);
  all->push_back(started);
  started->Step();
  return RunningRoutine(started);
}

void StopAll(const Component* host) {
  const StartedList now = *all;
  for (const auto& started : now)
    if (started->host == host) started->Stop();
}

void StepAll() {
  StepWhere([](const RoutineStack& stack) { return stack.wait != RoutineStack::Wait::FrameEnd; });
}
void StepEndOfFrame() {
  StepWhere([](const RoutineStack& stack) { return stack.wait == RoutineStack::Wait::FrameEnd; });
}
void Clear() { all->clear(); }

}  // namespace Routines
