#pragma once

#include "board/blockers/DamagedBeside.h"
#include "board/blockers/LayeredBlocker.h"

// Full of thorns: matches beside it do nothing until a bomb or a booster has opened it.
class Durian final : public LayeredBlocker, public DamagedBeside {
  bool IsDamagedBy(ISlotContent& matched) const override;
};
