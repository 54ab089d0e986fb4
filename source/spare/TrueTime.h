#pragma once

#include <memory>

#include "foundation/Outside.h"
#include "foundation/kit/ComponentAssistant.h"

// Something that runs at times that it sets itself.
class ScheduledTask {
 public:
  virtual ~ScheduledTask() = default;
  // Sets the first call.
  virtual void Start(DateTime now) = 0;
  virtual void Update() = 0;

  DateTime NextCall() const { return nextCall; }

 protected:
  // Both in whole seconds.
  void CallAt(DateTime time);
  void CallAfter(double seconds);

 private:
  DateTime nextCall;
};

// The board's view of the server's time, and the tasks that hang on it.
class TrueTime final : public ComponentAssistant<TrueTime> {
 public:
  void OnFrame() override { Tick(); }

  static bool IsKnown() { return outside->isServerTimeKnown(); }
  static DateTime Now() { return outside->now(); }

  // A task that fails is logged and runs no more.
  static void Schedule(const std::shared_ptr<ScheduledTask>& task);
  static void Unschedule(const ScheduledTask* task);
  static void Tick();
};
