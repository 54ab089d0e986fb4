#pragma once

#include <memory>
#include <utility>

#include "engine/Object.h"
#include "engine/RunState.h"

// The one of its kind that counts now, such as the running session, or none. Using it while there is
// none ends the caller as a dead reference does.
//   if (SessionInfo::current) SessionInfo::current->AddMoves(5);
template <class T>
class Current {
 public:
  Current& operator=(std::shared_ptr<T> next) {
    *held = std::move(next);
    return *this;
  }
  T* Get() const { return held->get(); }
  operator T*() const { return Get(); }
  T* operator->() const {
    if (!Get()) throw DeadReference(nullptr);
    return Get();
  }
  // Keeps it while something still reads it.
  std::shared_ptr<T> Share() const { return *held; }

 private:
  mutable RunState<std::shared_ptr<T>> held;
};
