#pragma once

#include "board/IChip.h"
#include "board/blockers/TwoByTwo.h"

// Four cells large, it sinks in one piece to an exit below any of them.
class BigCactus final : public IChip, public TwoByTwo, public IDropItem {
 public:
  bool CanChangeLayer() const override { return false; }
  bool CountAsASlot() const override { return false; }
};
