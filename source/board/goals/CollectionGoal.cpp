#include "board/goals/CollectionGoal.h"

#include "board/Project.h"
#include "engine/Classes.h"

static const Registered<CollectionGoal> registered;

void CollectionGoal::SetInfo(LevelGoalInfo& info, SessionInfo&) {
  ReadCount(info);
  Project::onSlotContentPrepareToDestroy.Add(this, &CollectionGoal::OnContent);
}
