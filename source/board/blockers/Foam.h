#pragma once

#include "board/Reaction.h"
#include "board/blockers/DamagedBeside.h"
#include "board/blockers/OneHitBlocker.h"

// Fills a cell and spreads: after each move in which none was cleared away, it takes another one.
class Foam final : public OneHitBlocker, public IAntiGravity, public DamagedBeside {
 public:
  Routine<> Destroying() override;
};

class FoamReaction final : public Reaction {
 public:
  int GetPriority() const override { return 1; }
  ReactionType GetReactionType() const override { return ReactionType::Move; }
  Routine<ReactionResult> React() override;
};
