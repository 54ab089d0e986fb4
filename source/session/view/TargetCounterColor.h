#pragma once

#include "board/ItemColor.h"
#include "session/view/TargetCounter.h"

// A counter for chips of one colour.
class TargetCounterColor final : public TargetCounter {
 public:
  ItemColor Color() const { return color; }
  void SetColor(ItemColor newColor);

 private:
  ItemColor color = ItemColor::Red;
};
