#pragma once

#include "board/IBlock.h"
#include "board/blockers/DamagedBeside.h"
#include "board/blockers/SharedFloor.h"

// Hides a chip, while others still fall through it, until a match beside it clears it away. All sand
// of a board lies there as one piece.
class Sand final : public IBlock,
                   public IDestroyable,
                   public IPassableBlock,
                   public ISlotRendererBlocker,
                   public INeedToBeSetup,
                   public DamagedBeside,
                   public SharedFloor {
 public:
  void Describe(Fields& f) override;
  void OnSetupByContentInfo(Slot*, SlotContent&) override { Rebuild(); }
  void OnSetup(Slot*) override { Rebuild(); }
  Routine<> Destroying() override;
  int DestroyReward() const override { return 1; }
  bool CanItContainChip() const override { return true; }
};
