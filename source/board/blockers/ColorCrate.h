#pragma once

#include "board/blockers/ColoredBlocker.h"

// A box with an emblem, which breaks beside a match of its colour.
class ColorCrate final : public ColoredBlocker, public INonClickable, public IAntiGravity {
 public:
  int DestroyReward() const override { return 3; }
};
