#pragma once

#include "board/ItemColor.h"
#include "board/bombs/IChipMix.h"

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
