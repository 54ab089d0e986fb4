#pragma once

#include "board/IBlock.h"
#include "board/blockers/SharedFloor.h"

// A part of the floor that holds nothing and swallows every hit.
class UndeadBlocker final : public IBlock, public INeedToBeSetup, public SharedFloor {
 public:
  void Describe(Fields& f) override;
  void OnSetupByContentInfo(Slot*, SlotContent&) override { Rebuild(); }
  void OnSetup(Slot*) override { Rebuild(); }
  bool CanItContainChip() const override { return false; }
};
