/*
 * Waits on a condition with a deadline, and asks it once more for the answer.
 */
#include "engine/Patience.h"

#include "engine/Clock.h"

Routine<bool> CameWithin(double seconds, std::function<bool()> came) {
  const double end = Clock::RealTime() + seconds;
  co_await Until([&] { return came() || Clock::RealTime() >= end; });
  co_return came();
}
