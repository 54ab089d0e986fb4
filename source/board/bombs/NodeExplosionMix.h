#pragma once

#include "board/bombs/IChipMix.h"

// Two batteries: ring after ring over the whole board.
class NodeExplosionMix final : public IChipMix, public ISounded {
 public:
  void Prepare(IChip* firstChip, IChip* secondChip) override;
  void SetEmitPosition(int2 cell) override { position = cell; }
  Routine<> Destroying() override;
  std::vector<std::string> GetSoundNames() const override { return {"OnAwake", "OnDeath"}; }

 private:
  int2 position;
};
