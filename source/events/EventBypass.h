#pragma once

// Tokens that open weekend levels. There are none yet.
class EventBypass {
 public:
  static EventBypass& Instance() {
    static EventBypass bypass;
    return bypass;
  }
  void RechargeBypass(int) {}
  void ReduceBypass(int, bool) {}
};
