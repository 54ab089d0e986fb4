#pragma once

#include "board/goals/TargetGoal.h"

// Asks to destroy things of one kind.
class CollectionGoal final : public TargetGoal, public IDeepLevelGoal {
 public:
  void SetInfo(LevelGoalInfo& info, SessionInfo& session) override;
  int ChangeDeepIndex() override { return RowsToTarget(); }

 protected:
  bool IsLeft(const ISlotContent&) const override { return true; }
};
