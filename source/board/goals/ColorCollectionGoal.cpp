/*
 * Keeps a number still needed for each colour of the session and lowers it as icons of destroyed
 * chips reach their counters. SetInfo fills colorTarget from the level's settings,
 * GetCurrentCounters makes the counters that the icons fly to, and the landing callback updates
 * both count and display. Previews work from the settings alone, unless a live goal can be asked.
 * Saved counts go back into the settings, from where SetInfo picks them up.
 */
#include "board/goals/ColorCollectionGoal.h"

#include <algorithm>
#include <sstream>

#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/SimpleChip.h"
#include "board/Slot.h"
#include "board/effects/CollectionEffect.h"
#include "board/goals/PreviewType.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "foundation/kit/Collections.h"
#include "session/view/TargetCounterColor.h"

template struct Registered<ColorCollectionGoal>;

namespace {
std::string CountOf(int color) { return "count_" + std::to_string(color); }
}  // namespace

void ColorCollectionGoal::Describe(Fields& f) { f("counter", counter)("collectionEffect", collectionEffect); }

// Level files name colours by their place; the session knows the real ones.
void ColorCollectionGoal::SetInfo(LevelGoalInfo& info, SessionInfo& session) {
  // Colours of an earlier level must not linger, as they would count towards completion.
  colorTarget.clear();
  for (int i = 0; i < info["count"].Int(); ++i)
    colorTarget[session.colorMask.at(static_cast<ItemColor>(i))] = info[CountOf(i)].Int();
  Project::onSlotContentPrepareToDestroy.Add(this, &ColorCollectionGoal::OnContentDestroyed);
}

void ColorCollectionGoal::OnContentDestroyed(ISlotContent* content) {
  const auto* chip = content->As<SimpleChip>();
  // The need is tested here but lowered on landing, so with one chip left two icons can be under
  // way at once.
  if (!chip || !SessionInfo::current->isPlaying || Utils::Get(colorTarget, chip->color) < 1) return;
  // The colour is captured by value, because the chip may be gone when the icon lands.
  SendIcon(collectionEffect, *content, Utils::Get(colorCounters, chip->color), [this, color = chip->color] {
    --colorTarget[color];
    Control();
  });
}

bool ColorCollectionGoal::IsComplete() {
  // A count can fall below zero when surplus icons land, hence no test for exactly zero. With no
  // colours at all the goal counts as complete.
  return std::all_of(colorTarget.begin(), colorTarget.end(), [](const auto& target) { return target.second <= 0; });
}

int ColorCollectionGoal::GetCurrentTargetLeft() {
  int left = 0;
  for (const auto& [color, count] : colorTarget) left += count;
  return left;
}

// --- Counters

TargetCounterColor* ColorCollectionGoal::MakeColorCounter(ItemColor color) {
  auto* made = static_cast<TargetCounterColor*>(MakeCounter(counter));
  if (made) made->SetColor(color);
  return made;
}

std::vector<TargetCounter*> ColorCollectionGoal::GetCurrentCounters(SessionInfo&) {
  std::vector<TargetCounter*> made;
  // SendIcon looks up its destination here; a colour without a counter is counted at once, with no
  // flight.
  colorCounters.clear();
  for (const auto& [color, count] : colorTarget)
    if (TargetCounterColor* one = MakeColorCounter(color)) {
      colorCounters[color] = one;
      made.push_back(one);
    }
  return made;
}

std::vector<TargetCounter*> ColorCollectionGoal::GetPreviewCounters(ILevelGoal& goal, LevelDesign& design,
                                                                    LevelGoalInfo& info, PreviewType type) {
  std::vector<TargetCounter*> made;
  const auto add = [&](ItemColor color) {
    if (TargetCounterColor* one = MakeColorCounter(color)) made.push_back(one);
    return !made.empty();
  };
  auto* live = goal.As<ColorCollectionGoal>();
  // Without a live goal of this type, Current goes on below and shows the numbers from the
  // settings.
  if (type == PreviewType::Current && live) {
    for (const auto& [color, count] : live->colorTarget)
      if (add(color)) live->ShowValue(*made.back());
    return made;
  }

  // The colours of the running session, or those that the next one would take.
  URandom random(design.number * *Project::randomSeed);
  const auto& all = ItemColorUtils::physiscalColors;
  // Seeded by level number and session seed, so the order stays the same while both do.
  const std::vector<ItemColor> colors = Utils::Unsort(std::vector(all.begin(), all.end()), &random);
  const SessionInfo* session = SessionInfo::current;
  // The running session's colours apply to its own level; previews of other levels use the
  // shuffled order.
  const bool isRunning = session && session->Level() == design.number;
  for (int i = 0; i < info["count"].Int(); ++i) {
    const ItemColor color =
        isRunning ? session->colorMask.at(static_cast<ItemColor>(i)) : colors.at(static_cast<std::size_t>(i));
    if (!add(color)) continue;
    if (type == PreviewType::Complete)
      made.back()->Complete();
    else
      made.back()->ShowValue(info[CountOf(i)].Int());
  }
  return made;
}

void ColorCollectionGoal::ShowValue(TargetCounter& shown) {
  if (const auto* colored = dynamic_cast<const TargetCounterColor*>(&shown))
    shown.ShowLeft(Utils::Get(colorTarget, colored->Color()));
}

int ColorCollectionGoal::GetAssess(Slot& slot) {
  // A slot whose colour is no longer needed is worth nothing, whatever its content would pay.
  return Utils::Get(colorTarget, slot.Color()) > 0 ? RewardOf(slot) : 0;
}

// --- The saved session: "3,0,5"

void ColorCollectionGoal::Serialize(XmlElement element) const {
  std::string counts;
  // Colours that are done are written too, as a zero, because an entry is known by its position
  // alone.
  for (const auto& [color, count] : colorTarget) counts += (counts.empty() ? "" : ",") + std::to_string(count);
  element.Set("count", counts);
}

// This changes the settings and not colorTarget, so it has to run before SetInfo. "3,0,5" sets
// count_0 to 3, count_1 to 0, count_2 to 5 and count to 3.
void ColorCollectionGoal::Deserialize(XmlElement element, LevelGoalInfo& info) {
  if (!element.Has("count")) return;
  std::istringstream counts(element.Get<std::string>("count"));
  int colors = 0;
  for (std::string count; std::getline(counts, count, ',');) info[CountOf(colors++)].SetInt(std::stoi(count));
  info["count"].SetInt(colors);
}
