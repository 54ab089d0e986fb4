#pragma once

#include "board/IChipMix.h"
#include "board/ItemColor.h"

// Two bombs: ring after ring, up to three cells around.
class BigExplosionMix final : public IChipMix {
 public:
  void Prepare(IChip* firstChip, IChip* secondChip) override;
  void SetEmitPosition(int2 cell) override { position = cell; }
  Routine<> Destroying() override;

 private:
  int2 position;
  ItemColor color = ItemColor::Unknown;
  int score = 0;
};
