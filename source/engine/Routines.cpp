#include "engine/Routines.h"

#include <algorithm>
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

using Started = RunningRoutine::Started;

// The alarm stands beside the routine, so that those that sleep cost one look.
struct Entry {
  std::shared_ptr<Started> started;
  Alarm alarm;
};

struct RoutinesState {
  std::vector<Entry> all;  // in order of their start; grows while they run
  bool someEnded = false;
};
RunState<RoutinesState> running;

void Step(std::size_t index) {
  Started* started = running->all[index].started.get();
  if (started->isStepping) return;
  if (!started->host) started->Stop();
  if (!started->stopped) started->Step();
  if (started->stopped) running->someEnded = true;
  else running->all[index].alarm = started->routine.Stack()->alarm;
}

// Steps once those that were there before and for which the test holds.
template <class Test>
void StepWhere(const Test& isDue) {
  const std::size_t count = running->all.size();
  for (std::size_t i = 0; i < count; ++i)
    if (isDue(running->all[i].alarm)) Step(i);
}

// A routine that waits for another goes on in the frame in which that one ends.
void StepWaitersOfEnded() {
  while (std::exchange(running->someEnded, false)) {
    std::erase_if(running->all, [](const Entry& entry) { return entry.started->stopped; });
    StepWhere([](const Alarm& alarm) { return alarm.kind == Alarm::Kind::Running; });
  }
}

template <class Test>
void StopWhere(const Test& test) {
  for (std::size_t i = 0; i < running->all.size(); ++i)
    if (test(*running->all[i].started)) RunningRoutine(running->all[i].started).Stop();
}

}  // namespace

bool RunningRoutine::Done() const { return !started || started->stopped || !started->host; }

void RunningRoutine::Stop() {
  if (!started) return;
  started->Stop();
  running->someEnded = true;
}

namespace Routines {

RunningRoutine Start(Component* host, Routine<> routine) {
  const auto started = std::make_shared<Started>();
  started->host = host;
  started->routine = std::move(routine);
  running->all.push_back({started, {}});
  Step(running->all.size() - 1);
  return RunningRoutine(started);
}

void StopAll(const Component* host) {
  StopWhere([host](const Started& started) { return started.host == host; });
}

void DropOrphans() {
  StopWhere([](const Started& started) { return !started.host; });
}

void StepAll() {
  const Alarm::Now now;
  StepWhere([&](const Alarm& alarm) { return alarm.kind != Alarm::Kind::FrameEnd && !alarm.Sleeps(now); });
  StepWaitersOfEnded();
}

void StepEndOfFrame() {
  StepWhere([](const Alarm& alarm) { return alarm.kind == Alarm::Kind::FrameEnd; });
  StepWaitersOfEnded();
}

void Clear() { running->all.clear(); }

}  // namespace Routines
