#pragma once

#include "board/ISlotContent.h"

// Base of what lies over a slot's chip. It takes the hits that are meant for the chip.
class IBlock : public ISlotContent {
 public:
  // Whether a chip may be brought under it.
  virtual bool CanItContainChip() const = 0;
};
