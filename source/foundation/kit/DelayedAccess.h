#pragma once

#include <cmath>

#include "engine/Clock.h"

// Lets something through at most once in a while, by the clock on the wall.
class DelayedAccess {
 public:
  // One whose timer isn't started opens at the first call.
  explicit DelayedAccess(float seconds, bool startTimer = true) : interval(std::round(seconds * 1000) / 1000.) {
    if (startTimer) ResetTimer();
  }

  void ResetTimer() { nextTime = Clock::RealTime() + interval; }
  bool GetAccess() {
    if (Clock::RealTime() < nextTime) return false;
    ResetTimer();
    return true;
  }
  // The next call gets through.
  void Break() { nextTime = 0; }

 private:
  double interval;
  double nextTime = 0;
};
