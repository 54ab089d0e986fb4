/*
 * Counts contents that equal a target, in one of two ways. With toDestroyAllTargets the board is
 * searched for what is left; otherwise a number from the settings is counted down. That number
 * exists twice: realCount falls at once and decides completion, while count falls when the icon
 * lands and is what the player sees.
 */
#include "board/goals/TargetGoal.h"

#include <algorithm>

#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "board/blockers/CountedPieces.h"
#include "board/effects/CollectionEffect.h"
#include "engine/Fields.h"
#include "session/view/TargetCounter.h"

void TargetGoal::Describe(Fields& f) {
  f("counter", counter)("collectionEffect", collectionEffect)("target", target);
  f("toDestroyAllTargets", toDestroyAllTargets);
}

// --- Counting

void TargetGoal::ReadCount(LevelGoalInfo& info) {
  if (!toDestroyAllTargets) count = realCount = info["count"].Int();
}

void TargetGoal::OnContent(ISlotContent* content) {
  // The gate tests count, which lags behind while icons fly, so realCount can drop below zero;
  // IsComplete allows for that.
  if ((!toDestroyAllTargets && count <= 0) || !content->EqualContent(target)) return;
  --realCount;
  SendIcon(collectionEffect, *content, liveCounter, [this] {
    --count;
    Control();
  });
}

// Content already being destroyed is left out, so the last target completes the goal before it has
// vanished.
bool TargetGoal::IsLeft(const ISlotContent& content) const { return !content.destroying; }

int TargetGoal::CountLeft() const {
  return Count<ISlotContent>([this](const ISlotContent* content) { return IsLeft(*content); }, target);
}

bool TargetGoal::IsComplete() { return (toDestroyAllTargets ? CountLeft() : realCount) <= 0; }

// --- Counters

std::vector<TargetCounter*> TargetGoal::GetCurrentCounters(SessionInfo&) {
  liveCounter = MakeCounter(counter);
  if (!liveCounter) return {};
  return {liveCounter};
}

std::vector<TargetCounter*> TargetGoal::GetPreviewCounters(ILevelGoal& goal, LevelDesign& design, LevelGoalInfo& info,
                                                           PreviewType type) {
  // Slots are compared by the name of the target's object, as a preview has a design but no board
  // to search.
  const auto holdsTarget = [this](const SlotSettings& slot) { return slot.HasContent(target->object->name); };
  const int asked = toDestroyAllTargets
                        ? static_cast<int>(std::count_if(design.slots.begin(), design.slots.end(), holdsTarget))
                        : info["count"].Int();
  return MakePreview(counter, goal, type, asked);
}

void TargetGoal::ShowValue(TargetCounter& shown) {
  int left = toDestroyAllTargets ? CountLeft() : count;
  // For a target made of pieces the pieces on the board are shown, but not once nothing is left to
  // count.
  if (const auto* pieces = target->As<CountedPieces>(); pieces && left > 0) left = pieces->PiecesOnBoard();
  shown.ShowLeft(left);
}

int TargetGoal::GetAssess(Slot& slot) {
  int targets = 0;
  // A match adds 1, so two targets and a reward of 5 give 25.
  for (const ISlotContent* content : slot.Content()) targets += content->EqualContent(target);
  return 10 * targets + RewardOf(slot);
}

// --- Deep levels

int TargetGoal::RowsToTarget() const {
  // Marks that no target was found, in which case the window stays where it is.
  int highest = -1;
  for (const ISlotContent* content : GetAll<ISlotContent>(nullptr, target)) {
    // One target in active content is enough to need no move.
    if (content->IsActiveContent()) return 0;
    highest = std::max(highest, content->slot->y());
  }
  // With the highest target in row 9 and a deepIndex of 4 this gives 3 rows.
  return highest < 0 ? 0 : highest - SessionInfo::current->deepIndex - 2;
}

// --- The saved session

void TargetGoal::Serialize(XmlElement element) const {
  if (!toDestroyAllTargets) element.Set("count", count);
}

void TargetGoal::Deserialize(XmlElement element, LevelGoalInfo& info) {
  // Replaces the level's own number in the settings, so it has to run before ReadCount. The other
  // mode has nothing to restore, since the board itself tells what is left.
  if (!toDestroyAllTargets && element.Has("count")) info["count"].SetInt(element.Get<int>("count"));
}
