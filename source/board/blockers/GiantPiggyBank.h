#pragma once

#include "board/blockers/LayeredBlocker.h"
#include "board/blockers/TwoByTwo.h"

// Large, proud and hard: only power-ups and boosters break it.
class GiantPiggyBank final : public LayeredBlocker, public TwoByTwo, public IAntiGravity {
 public:
  Routine<> Destroying() override;
  bool CanChangeLayer() const override { return true; }
  bool CountAsASlot() const override { return true; }
};
