/*
 * Is complete once realCount has come down to zero or below, shows that same number as its value,
 * and answers the rest of the goal interface neutrally, with no counters, no assessment, nothing
 * saved or loaded and no content reported as left.
 */
#include "board/TargetGoal.h"

#include "board/ISlotContent.h"
#include "engine/Fields.h"

void TargetGoal::Describe(Fields& f) { f("target", target)("toDestroyAllTargets", toDestroyAllTargets); }
bool TargetGoal::IsComplete() { return realCount <= 0; }
std::vector<TargetCounter*> TargetGoal::GetCurrentCounters(SessionInfo&) { return {}; }
std::vector<TargetCounter*> TargetGoal::GetPreviewCounters(ILevelGoal&, LevelDesign&, LevelGoalInfo&, PreviewType) {
  return {};
}
void TargetGoal::ShowValue(TargetCounter&) {}
int TargetGoal::GetAssess(Slot&) { return 0; }
void TargetGoal::Serialize(XmlElement) const {}
void TargetGoal::Deserialize(XmlElement, LevelGoalInfo&) {}
bool TargetGoal::IsLeft(const ISlotContent&) const { return false; }
int TargetGoal::ValueToShow() { return realCount; }
