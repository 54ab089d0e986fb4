#include "board/DropCollectGoal.h"

#include "board/Project.h"
#include "engine/Classes.h"

static const Registered<DropCollectGoal> registered;

void DropCollectGoal::SetInfo(LevelGoalInfo& info, SessionInfo&) {
  ReadCount(info);
  Project::onDropItemCollected.Add(this, &DropCollectGoal::OnContent);
}
