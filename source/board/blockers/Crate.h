#pragma once

#include "board/blockers/DamagedBeside.h"
#include "board/blockers/LayeredBlocker.h"

// A box that stands in the way. Each match beside it takes one of its up to three layers.
class Crate final : public LayeredBlocker, public DamagedBeside, public IAntiGravity {
 public:
  Routine<> Destroying() override;
};
