#pragma once

#include <vector>

#include "board/Reaction.h"
#include "board/Slot.h"

// Base of the reactions in which all blockers of a kind that the player sees change by themselves after
// a move: it calls their AfterMove.
//   class CoinSafeReaction final : public BlockerReaction<CoinSafe> {};      // registered beside CoinSafe
template <class Blocker>
class BlockerReaction : public Reaction {
 public:
  int GetPriority() const override { return 1; }
  ReactionType GetReactionType() const override { return ReactionType::Match; }
  Routine<ReactionResult> React() override {
    std::vector<Blocker*> blockers;
    for (const Slot* slot : *Slot::allActive) {
      ISlotContent* content = slot->GetCurrentContent();
      if (auto* blocker = content ? content->As<Blocker>() : nullptr) blockers.push_back(blocker);
    }
    for (Blocker* blocker : blockers) blocker->AfterMove();
    co_return ReactionResult::Gravity;
  }
};
