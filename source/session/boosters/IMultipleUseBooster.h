#pragma once

#include "session/boosters/IBooster.h"

// Waits for the player to choose a target. Until then it can be put back, which costs nothing.
class IMultipleUseBooster : public IBooster {
 public:
  void Initialize() override { canceled = false; }
  void Cancel() { canceled = true; }
  bool IsCanceled() const { return canceled; }

 protected:
  bool canceled = false;
};
