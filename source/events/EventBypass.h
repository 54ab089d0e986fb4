#pragma once

#include "engine/RunState.h"

// Tokens that open weekend levels. There are none yet.
class EventBypass {
 public:
  static EventBypass& Instance() { return OneARun<EventBypass>(); }
  int CurrentBypass() const { return 0; }
  void RechargeBypass(int) {}
  void ReduceBypass(int, bool) {}
};
