#pragma once

#include "engine/RunState.h"

// Builds in which designers play-test levels without a home. There are none yet.
class TestingManager {
 public:
  static bool TESTING_BUILD() { return false; }
  // The pause button opened the window before a level.
  static inline RunState<bool> pausing;
};
