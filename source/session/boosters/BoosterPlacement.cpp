/*
 * Turns booster names into chip templates and hands out the slots to put them in. The constructor
 * gathers the slots whose current content is a SimpleChip, and TakeSlot removes a random one from
 * that list. One object therefore has to serve a whole run, or a slot could be given out twice.
 * Effects made by Announce are kept until RemoveEffects destroys them.
 */
#include "session/boosters/BoosterPlacement.h"

#include <algorithm>

#include "board/BoardContents.h"
#include "board/SessionInfo.h"
#include "board/SimpleChip.h"
#include "board/Slot.h"
#include "engine/Random.h"
#include "engine/Templates.h"
#include "foundation/DataTexts.h"
#include "session/rules/MatchClickRule.h"
#include "shell/AudioManager.h"

const BoosterPlacement::Kind* BoosterPlacement::Find(std::string_view name) {
  using enum LevelSpendingType;
  static constexpr Kind kinds[] = {{"drill", "double_drill", HeadStartDrill, BonusDrill},
                                   {"bomb", "double_bomb", HeadStartBomb, BonusBomb},
                                   {"battery", "double_battery", HeadStartBattery, BonusBattery}};
  // The table is in lower case, so "Double_Drill" and "drill" both lead to its first entry.
  const std::string lower = Utilities::ToLower(name);
  const auto* kind = std::ranges::find_if(
      kinds, [&lower](const Kind& one) { return one.name == lower || one.headStartName == lower; });
  return kind == std::end(kinds) ? nullptr : kind;
}

std::string BoosterPlacement::ChipOf(const Kind& kind) {
  // Where nobody taps, power-ups go off with the chips of their colour.
  if (!SessionInfo::current->rule->As<MatchClickRule>()) {
    if (kind.name == "drill") return Random::Range(0, 2) == 0 ? "HorizontalLineBomb" : "VerticalLineBomb";
    return kind.name == "bomb" ? "CrossLineBomb" : "ColorBomb";
  }
  if (kind.name == "drill") return Random::Range(0, 2) == 0 ? "HorizontalRocket" : "VerticalRocket";
  return kind.name == "bomb" ? "Bomb" : "BatteryBomb";
}

BoosterPlacement::BoosterPlacement() {
  // Gathered once: a slot whose content changes later in the run still stays in the list.
  for (Slot* slot : *Slot::allActive)
    if (ISlotContent* top = slot->GetCurrentContent(); top && top->As<SimpleChip>()) free.emplace_back(slot);
}

Slot* BoosterPlacement::TakeSlot() {
  if (free.empty()) return nullptr;
  // The upper bound is left out, so 3 free slots give an offset of 0, 1 or 2. The empty list has
  // been turned away above.
  const auto taken = free.begin() + Random::Range(0, static_cast<int>(free.size()));
  Slot* slot = *taken;
  free.erase(taken);
  return slot;
}

void BoosterPlacement::Announce(const Slot& slot, std::string_view effect) {
  SceneObject* shown = Templates::Make(effect);
  shown->SetPosition(slot.object->Position());
  effects.emplace_back(shown);
  AudioManager::PlayEffect("booster_generate");
}

void BoosterPlacement::Put(Slot& slot, const std::string& chip) {
  BoardContents::Add(Content::GetTemplate<ISlotContent>(chip), &slot, ItemColor::Unknown, true, true, true);
}

void BoosterPlacement::RemoveEffects() const {
  // An effect may be gone before the run ends. The list itself isn't emptied, so HasEffects stays
  // true afterwards.
  for (const Ref<SceneObject>& effect : effects)
    if (effect) effect->Destroy();
}
