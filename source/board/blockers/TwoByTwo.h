#pragma once

#include "board/Capabilities.h"

// Covers a square of four cells. Its own is the upper left one.
struct TwoByTwo : IMultiSlot {
  std::vector<Slot*> GetFilledSlot(Slot* anchor = nullptr) override;
  std::map<Side, int> GetFilledSide() override;
};
