#pragma once

#include <memory>

#include "engine/Routine.h"

class Component;

// A handle on a started routine: `co_await` it to wait for its end, or stop it.
class RunningRoutine {
 public:
  struct Started;

  RunningRoutine() = default;
  explicit RunningRoutine(std::shared_ptr<Started> started) : started(std::move(started)) {}
  // True once it has ended, was stopped or lost its host.
  bool Done() const;
  void Stop();

 private:
  std::shared_ptr<Started> started;
};

// The engine's list of started routines. Components reach it through StartRoutine.
namespace Routines {

RunningRoutine Start(Component* host, Routine<> routine);
// Ends all routines of a host.
void StopAll(const Component* host);
// Ends those whose host was removed.
void DropOrphans();

// The engine's parts of a frame.
void StepAll();
void StepEndOfFrame();
void Clear();

}  // namespace Routines
