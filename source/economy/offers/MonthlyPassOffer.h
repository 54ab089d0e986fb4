#pragma once

#include "engine/RunState.h"

// The monthly pass, on sale from time to time. It isn't yet.
class MonthlyPassOffer {
 public:
  static MonthlyPassOffer& Instance() { return OneARun<MonthlyPassOffer>(); }
  bool IsActive() const { return false; }
};
