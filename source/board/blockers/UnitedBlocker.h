#pragma once

#include <optional>

#include "board/blockers/CountedPieces.h"
#include "board/blockers/DamagedBeside.h"
#include "board/blockers/LayeredBlocker.h"
#include "board/blockers/SharedFloor.h"

// Base of the blockers that cover an area. Pieces that touch with a side at the start of the level make
// a region, which goes as a whole.
class UnitedBlocker : public LayeredBlocker,
                      public DamagedBeside,
                      public SharedFloor,
                      public CountedPieces,
                      public IAntiGravity,
                      public IUnited {
 public:
  void Describe(Fields& f) override;
  void OnSetupByContentInfo(Slot* slot, SlotContent& info) override;
  void OnSetup(Slot* slot) override;
  int DestroyReward() const override { return 1; }

 protected:
  // The piece in a slot, if it belongs to the same region.
  UnitedBlocker* InRegion(const Slot* near) const;
  std::vector<UnitedBlocker*> Region() const;
  // What all do at their end.
  void Leave();

 private:
  void FindRegion();
  std::optional<int2> region;  // the cell of its first piece
};
