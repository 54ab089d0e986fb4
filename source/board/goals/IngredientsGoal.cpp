/*
 * Counts down the ingredients still to be collected. A destroyed ingredient sends its icon to the
 * live counter, and the number falls when that lands. Both counts are static run state, so a
 * template and the live goal read the same values.
 */
#include "board/goals/IngredientsGoal.h"

#include "board/IngredientChip.h"
#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "board/effects/CollectionEffect.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "session/view/TargetCounter.h"

template struct Registered<IngredientsGoal>;

void IngredientsGoal::Describe(Fields& f) { f("counter", counter)("collectionEffect", collectionEffect); }

void IngredientsGoal::SetInfo(LevelGoalInfo& info, SessionInfo&) {
  *targetCount = info["target"].Int();
  *activeCount = info["active"].Int();
  // The handler has no test of its own for how many are left; it takes any ingredient that is
  // destroyed.
  Project::onSlotContentDestroyed.Add(this, &IngredientsGoal::OnContentDestroyed);
}

void IngredientsGoal::OnContentDestroyed(ISlotContent* content) {
  if (!content->As<IngredientChip>()) return;
  SendIcon(collectionEffect, *content, liveCounter, [this] {
    --*targetCount;
    Control();
  });
}

// --- Counters

std::vector<TargetCounter*> IngredientsGoal::GetCurrentCounters(SessionInfo&) {
  // Kept as the destination of the icons; while there is none, SendIcon counts at once.
  liveCounter = MakeCounter(counter);
  if (!liveCounter) return {};
  return {liveCounter};
}

std::vector<TargetCounter*> IngredientsGoal::GetPreviewCounters(ILevelGoal& goal, LevelDesign&, LevelGoalInfo& info,
                                                                PreviewType type) {
  return MakePreview(counter, goal, type, info["target"].Int());
}

void IngredientsGoal::ShowValue(TargetCounter& shown) { shown.ShowLeft(*targetCount); }

// Good when an ingredient lies above.
int IngredientsGoal::GetAssess(Slot& slot) {
  // Searches from the next row up to the top of the level. For a slot at row 3 in a level of
  // height 9 that is rows 4 to 9.
  for (int y = slot.y() + 1; y <= SessionInfo::current->design.height(); ++y) {
    // A gap in the column doesn't end the search; an ingredient beyond it still counts.
    const Slot* above = Slot::HasSlot({slot.x(), y});
    if (above && above->chip && above->chip->As<IngredientChip>()) return 10;
  }
  return 0;
}

// --- The saved session

void IngredientsGoal::Serialize(XmlElement element) const {
  element.Set("target", *targetCount);
  element.Set("active", *activeCount);
}

// Writes to the settings, not the counts, so SetInfo must come afterwards to take the saved
// numbers over.
void IngredientsGoal::Deserialize(XmlElement element, LevelGoalInfo& info) {
  info["target"].SetInt(element.Get<int>("target"));
  info["active"].SetInt(element.Get<int>("active"));
}
