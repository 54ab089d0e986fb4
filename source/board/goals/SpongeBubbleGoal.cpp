/*
 * Counts burst bubbles as TargetGoal does, but shows how many are on the board now. Its counter is
 * completed when none are left and the counters it depends on are complete.
 */
#include "board/goals/SpongeBubbleGoal.h"

#include <algorithm>

#include "board/Project.h"
#include "board/blockers/Bubble.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "session/view/TargetCounter.h"

template struct Registered<SpongeBubbleGoal>;

void SpongeBubbleGoal::Describe(Fields& f) {
  TargetGoal::Describe(f);
  f("dependency", dependency);
}

void SpongeBubbleGoal::SetInfo(LevelGoalInfo& info, SessionInfo&) {
  ReadCount(info);
  Project::onSlotContentPrepareToDestroy.Add(this, &SpongeBubbleGoal::OnContent);
}

bool SpongeBubbleGoal::IsConditionComplete() const {
  // A missing counter doesn't block, and an empty list counts as fulfilled.
  return std::ranges::all_of(dependency, [](const TargetCounter* other) { return !other || other->complete; });
}

void SpongeBubbleGoal::ShowValue(TargetCounter& shown) {
  const int bubbles = Bubble::CountOnBoard();
  // With no bubbles but an open dependency the counter shows 0 and stays incomplete.
  if (bubbles == 0 && IsConditionComplete())
    shown.Complete();
  else
    shown.ShowValue(bubbles);
}
