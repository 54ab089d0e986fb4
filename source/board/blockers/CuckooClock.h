#pragma once

#include "board/blockers/BlockerReaction.h"
#include "board/blockers/ClosingBlocker.h"

// A hit brings out the cuckoo. After one more move it is in again.
class CuckooClock final : public ClosingBlocker, public IAntiGravity {
  bool IsTimeToClose() override;
  void Close() override;
  int reactCount = 0;  // moves since the cuckoo came out, with that one
};

class CuckooClockReaction final : public BlockerReaction<CuckooClock> {};
