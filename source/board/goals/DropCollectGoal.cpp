#include "board/goals/DropCollectGoal.h"

#include "board/ISlotContent.h"
#include "board/Project.h"
#include "board/effects/CollectionEffect.h"
#include "engine/Classes.h"

template struct Registered<DropCollectGoal>;

void DropCollectGoal::SetInfo(LevelGoalInfo& info, SessionInfo&) {
  ReadCount(info);
  Project::onDropItemCollected.Add(this, &DropCollectGoal::OnItem);
}

// The number falls at once, and is shown when the icon lands.
void DropCollectGoal::OnItem(ISlotContent* item) {
  if ((!toDestroyAllTargets && count <= 0) || !item->EqualContent(target)) return;
  realCount = --count;
  SendIcon(collectionEffect, *item, liveCounter, [this] { Control(); });
}
