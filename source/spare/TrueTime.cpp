/*
 * Runs tasks at times they choose themselves, once the server's time is known. Schedule lists a
 * task and lets it set its first call; Tick then updates those that are due, and each sets its
 * next call.
 */
#include "spare/TrueTime.h"

#include "engine/Classes.h"
#include "engine/Log.h"

namespace {

// The list doesn't own its tasks: one that its owner drops simply stops running.
RunState<std::vector<std::weak_ptr<ScheduledTask>>> tasks;

}  // namespace

template struct Registered<TrueTime>;

void ScheduledTask::CallAt(DateTime time) {
  constexpr std::int64_t second = DateTime::ticksPerSecond;
  // Rounds to the nearest second: 10.4 becomes 10, and 10.5 becomes 11.
  nextCall = DateTime((time.ticks + second / 2) / second * second);
}

void ScheduledTask::CallAfter(double seconds) { CallAt(TrueTime::Now().AddSeconds(seconds)); }

void TrueTime::Schedule(const std::shared_ptr<ScheduledTask>& task) {
  // A task scheduled twice is listed once, and starts anew.
  Unschedule(task.get());
  tasks->push_back(task);
  task->Start(Now());
}

void TrueTime::Unschedule(const ScheduledTask* task) {
  std::erase_if(*tasks, [task](const auto& known) { return known.expired() || known.lock().get() == task; });
}

void TrueTime::Tick() {
  if (!IsKnown()) return;
  // A copy, since an update may add or remove tasks while the loop runs.
  const std::vector<std::weak_ptr<ScheduledTask>> due = *tasks;
  for (const auto& reference : due) {
    const std::shared_ptr<ScheduledTask> task = reference.lock();
    if (!task || task->NextCall() > Now()) continue;
    try {
      task->Update();
    } catch (const std::exception& error) {
      Log::Error(std::string("[TrueTime] A task ended: ") + error.what());
      Unschedule(task.get());
    }
  }
}
