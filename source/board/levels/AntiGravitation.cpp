/*
 * Replaces the fall directions of the slots with those that the level switches on. A slot without
 * settings ends with an empty list, its earlier directions cleared too.
 */
#include "board/levels/AntiGravitation.h"

#include "board/Slot.h"
#include "engine/Classes.h"
#include "engine/EnumNames.h"

template struct Registered<AntiGravitation>;

void AntiGravitation::Setup(LevelExtensionInfo& newInfo) {
  for (Slot* slot : *Slot::all) {
    slot->falling.clear();
    SlotExtension* setting = newInfo.GetSlot(slot->position);
    if (!setting) continue;
    for (const Side side : Utils::straightSides)
      if ((*setting)[EnumName(side)].Bool()) slot->falling.emplace_back(side, nullptr);
    slot->CulculateFallingSlot();
  }
}
