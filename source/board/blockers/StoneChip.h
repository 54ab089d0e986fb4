#pragma once

#include "board/blockers/DamagedBeside.h"
#include "board/blockers/OneHitBlocker.h"

// Grit among the new chips. Whatever is matched beside it clears it, but other stones.
class StoneChip final : public OneHitBlocker, public DamagedBeside, public IGeneratedWithProbability {
  bool IsDamagedBy(ISlotContent& matched) const override;
};
