#pragma once

#include "engine/RunState.h"

// The wheel that gives a prize a day. It stands still yet.
class FortuneWheel {
 public:
  static FortuneWheel& Instance() { return OneARun<FortuneWheel>(); }
  void GenerateNewRewards() {}
  void ShowSpinWheel() {}
  bool IsShowingWindow() const { return false; }
};
