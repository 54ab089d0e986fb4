#pragma once

#include "board/ISlotModifier.h"

// Marks a slot that takes ingredients.
class IngredientHolder final : public ISlotModifier, public IGoalExclusive {
 public:
  bool IsCompatibleWithGoal(const ILevelGoal* goal) const override;
};
