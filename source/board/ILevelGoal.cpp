/*
 * Carries a control event to the counters of a goal: Initialize subscribes Control, which
 * refreshes the counters not yet complete.
 */
#include "board/ILevelGoal.h"

#include "session/TargetCounter.h"

void ILevelGoal::Initialize() {
  sound = object->Get<ContentSound>();
  control = GetControlEvent();
  if (control) control->Add(this, &ILevelGoal::Control);
}

void ILevelGoal::SubsribeToUpdate(TargetCounter* counter) { counters.push_back(counter); }

void ILevelGoal::Control() {
  // Counters that are gone test as false and must leave before the loop dereferences them.
  std::erase_if(counters, [](const Ref<TargetCounter>& counter) { return !counter; });
  for (const Ref<TargetCounter>& counter : counters)
    if (!counter->complete) ShowValue(*counter);
  // Comes after the refresh, so that the counters still show the value that completed the goal.
  if (control && IsComplete()) control->Remove(this, &ILevelGoal::Control);
}
