#pragma once

#include "board/IChip.h"

// Base of the blockers without layers: the first hit that reaches one destroys it.
class OneHitBlocker : public IChip, public IDestroyable {
 public:
  Routine<> Destroying() override;
  int DestroyReward() const override { return 1; }
};
