#include "board/DropCollectGoal.h"

#include "board/Project.h"
#include "engine/Classes.h"

static const Registered<DropCollectGoal> registered;

void DropCollectGoal::SetInfo(LevelGoalInfo& info, SessionInfo&) {
  ReadCount(info);
  Project::onDropItemCollected.Add(this, &DropCollectGoal::OnItem);
}

// What comes after the last one sends no icon.
void DropCollectGoal::OnItem(ISlotContent* item) {
  if (toDestroyAllTargets || realCount > 0) OnContent(item);
}
