#pragma once

#include "board/blockers/DamagedBeside.h"
#include "board/blockers/LayeredBlocker.h"

// A gold bar in cement, which sparkles now and then through the cracks.
class GoldbarCement final : public LayeredBlocker, public DamagedBeside {
 public:
  void OnSetupByContentInfo(Slot* slot, SlotContent& info) override;

 private:
  Routine<> Sparkle();
};
