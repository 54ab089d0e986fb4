#pragma once

#include "board/blockers/DamagedBeside.h"
#include "board/blockers/LayeredBlocker.h"

// Falls while it is closed. Once open it sticks where it is.
class PaintBucket final : public LayeredBlocker, public DamagedBeside {
 public:
  void OnChangeLayer(int newLayer) override;
  void OnKill() override;
};
