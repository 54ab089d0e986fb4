/*
 * Declares a goal that stores no progress itself: completion, the stars left and the value shown
 * are worked out from the running session whenever they are asked for, so nothing needs saving
 * here.
 */
#pragma once

#include "board/goals/ILevelGoal.h"

// Asks for the score of the third star.
class StarsGoal final : public ILevelGoal {
 public:
  void Describe(Fields& f) override;
  bool IsComplete() override;
  int GetCurrentTargetLeft() override;
  Event<>* GetControlEvent() override;
  std::vector<TargetCounter*> GetCurrentCounters(SessionInfo& session) override;
  std::vector<TargetCounter*> GetPreviewCounters(ILevelGoal& goal, LevelDesign& design, LevelGoalInfo& info,
                                                 PreviewType type) override;
  void ShowValue(TargetCounter& counter) override;
  int GetAssess(Slot& slot) override;

  Ref<TargetCounter> counter;  // template
};
