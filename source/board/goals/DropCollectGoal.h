#pragma once

#include "board/goals/TargetGoal.h"

// Asks to bring things down to the exits.
class DropCollectGoal final : public TargetGoal {
 public:
  void SetInfo(LevelGoalInfo& info, SessionInfo& session) override;

 private:
  void OnItem(ISlotContent* item);
};
