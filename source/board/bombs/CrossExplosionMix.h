#pragma once

#include "board/ItemColor.h"
#include "board/bombs/Blast.h"
#include "board/bombs/IChipMix.h"

// Rays in several directions from one place: two rockets, or with a greater width a rocket and a bomb.
class CrossExplosionMix final : public IChipMix, public BlastLines {
 public:
  void Describe(Fields& f) override;
  void OnCreateDestroyingEffect(IEffect* effect) override;
  void Prepare(IChip* firstChip, IChip* secondChip) override;
  void SetEmitPosition(int2 cell) override { position = cell; }
  Routine<> Destroying() override;

 private:
  int2 position;
  ItemColor color = ItemColor::Unknown;
};
