#pragma once

#include "board/bombs/IChipMix.h"

// A battery with another bomb: the battery's own way of mixing runs.
class IMixableChipMix final : public IChipMix {
 public:
  // Throws when neither of them knows how to mix.
  void Prepare(IChip* firstChip, IChip* secondChip) override;
  void SetEmitPosition(int2) override {}
  Routine<> Destroying() override;

 private:
  Routine<> logic;
};
