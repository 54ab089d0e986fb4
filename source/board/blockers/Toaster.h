#pragma once

#include "board/IChip.h"
#include "board/blockers/DamagedBeside.h"

// Nothing breaks it. Each hit pops out a slice of toast, which a goal collects.
class Toaster final : public IChip, public DamagedBeside, public IAntiGravity {
 public:
  int Hit(HitReason reason) override;

 private:
  // One slice a match, however many chips go beside it.
  HowOften DamagedHowOften() const override { return HowOften::OnceAMatch; }
};
