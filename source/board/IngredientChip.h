#pragma once

#include "board/IChip.h"

// Falls to a slot that takes it; nothing can destroy it before.
class IngredientChip final : public IChip, public IDestroyable, public IGeneratedWithCondition, public IGoalExclusive {
 public:
  int Hit(HitReason reason) override;
  Routine<> Destroying() override;
  int DestroyReward() const override { return 1; }
  bool GenerationCondition() const override;
  bool IsCompatibleWithGoal(const ILevelGoal* goal) const override;

  // The match in which the last one went.
  static inline RunState<int> lastDestroyDate;
};
