/*
 * Runs the ordinary chip: how it gets its colour, what it matches, how it is saved and what its
 * destruction counts for. A colour comes from the slot's content or is drawn by RandomColorValue
 * from the current session's weights and mask, so a session must be current before a chip is set
 * up that way.
 */
#include "board/SimpleChip.h"

#include <algorithm>

#include "board/GameStatus.h"
#include "board/SessionInfo.h"
#include "board/levels/LevelData.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Random.h"

template struct Registered<SimpleChip>;

void SimpleChip::Describe(Fields& f) {
  IChip::Describe(f);
  f("color", color);
}

void SimpleChip::Serialize(XmlElement element) const { element.Set("color", static_cast<int>(color)); }

void SimpleChip::Deserialize(XmlElement element, SlotContent& setting) {
  // Goes into the slot's content, not into this object, which is the template;
  // OnSetupByContentInfo hands it to the real chip.
  setting["color"].ItemColor = static_cast<ItemColor>(element.Get<int>("color"));
}

void SimpleChip::OnSetupByContentInfo(Slot*, SlotContent& info) {
  const ItemColor asked = info["color"].ItemColor;
  // Only Uncolored leads to a draw, so colours that were baked or loaded are kept even while the
  // player is being helped.
  Repaint(asked == ItemColor::Uncolored ? RandomColorValue(asked) : asked);
}

void SimpleChip::OnSetup(Slot*) { Repaint(RandomColorValue(ItemColor::Uncolored)); }

bool SimpleChip::CanMatch(ISlotContent* content) {
  const auto* other = content ? content->As<SimpleChip>() : nullptr;
  return other && ItemColorUtils::IsMatchWith(other->color, color);
}

// The first colour wins one draw more than its weight and the last one less: the moves of all levels were measured so.
ItemColor SimpleChip::RandomColorValue(ItemColor customColor) {
  if (customColor != ItemColor::Uncolored && LevelData::Instance()->GetHelperLevel() <= 0) return customColor;
  std::vector<int> weights;
  int total = 0;
  for (const auto& [designColor, weight] : SessionInfo::current->colorWeight) {
    // Weights become whole tenths: 1 gives 10 and a weight of 2 gives 20.
    weights.push_back(static_cast<int>(weight * 10));
    total += weights.back();
  }
  const auto& mask = SessionInfo::current->colorMask;
  int drawn = Random::Range(0, total);
  std::size_t chosen = 0;
  // With three weights of 10, draws 0 to 10 take the first colour, 11 to 20 the second and 21 to
  // 29 the third. The bound keeps `chosen` on the last entry at most, and at 0 when there are no
  // weights.
  for (; chosen + 1 < weights.size() && weights[chosen] < drawn; ++chosen) drawn -= weights[chosen];
  // `chosen` counts places in colorWeight but is used in colorMask, so both must list the design
  // colours in the same order. Red is the answer for a session without a mask.
  return mask.empty() ? ItemColor::Red : (mask.begin() + static_cast<std::ptrdiff_t>(chosen))->second;
}

void SimpleChip::PlayCantMatchAnim() {
  if (animator) animator->Play("CantMatch");
}

Routine<> SimpleChip::Destroying() {
  SessionInfo::current->AddScorePoint(1);
  // Tiles stop counting once the rule's target is reached, while the score still grows.
  if (!SessionInfo::current->IsTargetReached()) GameStatus::Instance().AddTile(color);
  PlayCue("Destroying");
  co_await NextFrame();
}
