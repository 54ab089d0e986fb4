#pragma once

#include "board/Reaction.h"

// Takes the ingredients that have come down to their holders, one wave after the other.
class IngredientReaction final : public Reaction {
 public:
  int GetPriority() const override { return -100; }
  ReactionType GetReactionType() const override { return ReactionType::Match; }
  Routine<ReactionResult> React() override;
};
