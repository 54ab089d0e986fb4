#include "board/goals/HitCollectionGoal.h"

#include "board/Project.h"
#include "engine/Classes.h"

static const Registered<HitCollectionGoal> registered;

void HitCollectionGoal::SetInfo(LevelGoalInfo& info, SessionInfo&) {
  ReadCount(info);
  Project::onUndestroyableContentHit.Add(this, &HitCollectionGoal::OnContent);
}
