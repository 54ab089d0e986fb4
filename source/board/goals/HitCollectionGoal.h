#pragma once

#include "board/goals/TargetGoal.h"

// Asks for hits on things that can't be destroyed.
class HitCollectionGoal final : public TargetGoal, public IDeepLevelGoal {
 public:
  void SetInfo(LevelGoalInfo& info, SessionInfo& session) override;
  int ChangeDeepIndex() override { return RowsToTarget(); }
};
