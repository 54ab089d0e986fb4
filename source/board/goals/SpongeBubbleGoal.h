#pragma once

#include "board/goals/TargetGoal.h"

// Asks to burst bubbles. It waits for other counters too: bubbles to come aren't there to be counted.
class SpongeBubbleGoal final : public TargetGoal, public IDeepLevelGoal, public IDependable {
 public:
  void Describe(Fields& f) override;
  void SetInfo(LevelGoalInfo& info, SessionInfo& session) override;
  // Always the bubbles that the player sees.
  void ShowValue(TargetCounter& counter) override;
  int ChangeDeepIndex() override { return RowsToTarget(); }

 private:
  bool IsConditionComplete() const;
};
