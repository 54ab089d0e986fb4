#pragma once

#include "board/IBlock.h"

// Lies over a chip that stays in play, and bursts together with it.
class Bubble final : public IBlock, public IDestroyable, public IClickableBlock, public IPassableBlock {
 public:
  int Hit(HitReason reason) override;
  Routine<> Destroying() override;
  int DestroyReward() const override { return 1; }
  bool CanItContainChip() const override { return true; }

  // Of the slots in play.
  static int CountOnBoard();

 private:
  int Busted(HitReason reason);
};
