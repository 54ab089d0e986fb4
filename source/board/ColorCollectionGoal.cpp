/*
 * Counts down how many chips of each colour are still to be destroyed. SetInfo fills the map of
 * colours and starts to listen for contents about to be destroyed; each simple chip among them
 * lowers the count of its colour. The goal is complete when no count is above zero, which also
 * holds for an empty map.
 */
#include "board/ColorCollectionGoal.h"

#include <algorithm>

#include "board/Project.h"
#include "board/SimpleChip.h"
#include "engine/Classes.h"
#include "session/SessionInfo.h"

static const Registered<ColorCollectionGoal> registered;

void ColorCollectionGoal::Describe(Fields&) {}

bool ColorCollectionGoal::IsComplete() {
  return std::all_of(colorTarget.begin(), colorTarget.end(), [](const auto& target) { return target.second <= 0; });
}

void ColorCollectionGoal::SetInfo(LevelGoalInfo& info, SessionInfo& session) {
  for (int i = 0; i < info["count"].Int(); ++i) {
    const LevelParameter& target = info["count_" + std::to_string(i)];
    // The level's colour is translated through the session's mask first. If two targets end in the
    // same colour, the later count replaces the earlier.
    colorTarget[session.colorMask.at(target.ItemColor)] = target.Int();
  }
  Project::onSlotContentPrepareToDestroy.Add(this, &ColorCollectionGoal::OnContentDestroyed);
}

void ColorCollectionGoal::OnContentDestroyed(ISlotContent* content) {
  if (const auto* chip = content->As<SimpleChip>()) Collect(chip->color);
}

void ColorCollectionGoal::Collect(ItemColor color) {
  // Colours that are no target stay out of the map. Counts may fall below zero.
  if (colorTarget.contains(color)) --colorTarget[color];
}

int ColorCollectionGoal::GetCurrentTargetLeft() { return 0; }
std::vector<TargetCounter*> ColorCollectionGoal::GetCurrentCounters(SessionInfo&) { return {}; }
std::vector<TargetCounter*> ColorCollectionGoal::GetPreviewCounters(ILevelGoal&, LevelDesign&, LevelGoalInfo&,
                                                                    PreviewType) {
  return {};
}
void ColorCollectionGoal::ShowValue(TargetCounter&) {}
int ColorCollectionGoal::GetAssess(Slot&) { return 0; }
void ColorCollectionGoal::Serialize(XmlElement) const {}
void ColorCollectionGoal::Deserialize(XmlElement, LevelGoalInfo&) {}
