/*
 * Counts matching contents as their destruction is being prepared, through the OnContent it shares
 * with TargetGoal.
 */
#include "board/goals/CollectionGoal.h"

#include "board/Project.h"
#include "engine/Classes.h"

template struct Registered<CollectionGoal>;

void CollectionGoal::SetInfo(LevelGoalInfo& info, SessionInfo&) {
  ReadCount(info);
  Project::onSlotContentPrepareToDestroy.Add(this, &CollectionGoal::OnContent);
}
