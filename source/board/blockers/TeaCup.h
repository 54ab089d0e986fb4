#pragma once

#include "board/blockers/DamagedBeside.h"
#include "board/blockers/LayeredBlocker.h"

// Stands in its box until that is broken, then falls as a cup.
class TeaCup final : public LayeredBlocker, public DamagedBeside {
 public:
  void OnSetupByContentInfo(Slot* slot, SlotContent& info) override;
  void OnChangeLayer(int newLayer) override;
  void OnKill() override;
};
