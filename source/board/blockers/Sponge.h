#pragma once

#include "board/blockers/DamagedBeside.h"
#include "board/blockers/OneHitBlocker.h"

// Full of soap: where it is squeezed, bubbles cover its cell and those around it.
class Sponge final : public OneHitBlocker, public DamagedBeside {
 public:
  Routine<> Destroying() override;
  void OnEndDestroying() override;
};
