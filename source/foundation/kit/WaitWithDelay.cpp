/*
 * Wraps a condition in one that notes when it came true, forgets that whenever it fails, and
 * passes once the delay is exceeded.
 */
#include "foundation/kit/WaitWithDelay.h"

#include <optional>

#include "engine/Clock.h"

Until WaitWithDelay(std::function<bool()> predicate, float delay) {
  return Until([predicate = std::move(predicate), delay, firstTrue = std::optional<double>()]() mutable {
    if (!predicate()) {
      firstTrue.reset();
      return false;
    }
    if (!firstTrue) firstTrue = Clock::Time();
    return *firstTrue + delay < Clock::Time();
  });
}
