/*
 * Passes hits on undestroyable contents to the counting in TargetGoal, after reading how many are
 * asked for.
 */
#include "board/goals/HitCollectionGoal.h"

#include "board/Project.h"
#include "engine/Classes.h"

template struct Registered<HitCollectionGoal>;

void HitCollectionGoal::SetInfo(LevelGoalInfo& info, SessionInfo&) {
  ReadCount(info);
  Project::onUndestroyableContentHit.Add(this, &HitCollectionGoal::OnContent);
}
