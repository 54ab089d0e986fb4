/*
 * Reads a goal's "count" parameter into both of its counters and shows that count unchanged.
 */
#include "board/CollectionGoal.h"

#include "engine/Classes.h"

static const Registered<CollectionGoal> registered;

void CollectionGoal::SetInfo(LevelGoalInfo& info, SessionInfo&) { count = realCount = info["count"].Int(); }
int CollectionGoal::ChangeDeepIndex() { return 0; }
int CollectionGoal::ValueToShow() { return count; }
