#pragma once

#include "board/ISlotModifier.h"

class IChip;

// An exit below the board, through which some things leave it.
class DropSlot final : public ISlotModifier {
 public:
  void ItemCollected(IChip* chip);
};
