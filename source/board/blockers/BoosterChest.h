#pragma once

#include "board/blockers/DamagedBeside.h"
#include "board/blockers/LayeredBlocker.h"

// A chest with a power-up in it, which lies in its place when it is broken.
class BoosterChest final : public LayeredBlocker, public DamagedBeside, public IContainBooster {
 public:
  void OnSetupByContentInfo(Slot* slot, SlotContent& info) override;
  Routine<> Destroying() override;
};
