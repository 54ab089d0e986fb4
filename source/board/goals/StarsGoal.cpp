/*
 * Measures progress by the session's score and stars. The base class listens to the star event
 * from GetControlEvent and refreshes the counters through ShowValue, until the score for the third
 * star is reached.
 */
#include "board/goals/StarsGoal.h"

#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "session/view/TargetCounter.h"

template struct Registered<StarsGoal>;

void StarsGoal::Describe(Fields& f) { f("counter", counter)("howToPlay", howToPlay); }

bool StarsGoal::IsComplete() {
  const SessionInfo* session = SessionInfo::current;
  // Without a session the goal is open, which lets a template answer too.
  return session && session->GetScore() >= session->design.thirdStarScore;
}

Event<>* StarsGoal::GetControlEvent() { return &Project::onReachedTheStar; }

// Two stars earned leave 1; with no session the full 3 are left.
int StarsGoal::GetCurrentTargetLeft() { return SessionInfo::current ? 3 - SessionInfo::current->GetStarCount() : 3; }

std::vector<TargetCounter*> StarsGoal::GetCurrentCounters(SessionInfo&) {
  TargetCounter* made = MakeCounter(counter);
  if (!made) return {};
  return {made};
}

std::vector<TargetCounter*> StarsGoal::GetPreviewCounters(ILevelGoal& goal, LevelDesign&, LevelGoalInfo&,
                                                          PreviewType type) {
  return MakePreview(counter, goal, type, 3);
}

void StarsGoal::ShowValue(TargetCounter& shown) {
  if (IsComplete())
    shown.Complete();
  else
    shown.ShowValue(GetCurrentTargetLeft());
}

int StarsGoal::GetAssess(Slot& slot) {
  int reward = 0;
  // Adds up the whole stack, unlike RewardOf, which looks at the current content alone: rewards of
  // 10 and 20 make 30.
  for (ISlotContent* content : slot.Content())
    if (const auto* destroyable = content->As<IDestroyable>()) reward += destroyable->DestroyReward();
  return reward;
}
