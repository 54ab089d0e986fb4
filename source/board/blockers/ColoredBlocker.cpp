/*
 * Gives a blocker its colour, from the level or at random, and lets only simple chips of that
 * colour damage it from beside.
 */
#include "board/blockers/ColoredBlocker.h"

#include "board/SessionInfo.h"
#include "board/SimpleChip.h"
#include "board/levels/SlotSettings.h"

// The colour is saved as the number of its enum value, so reordering ItemColor would repaint saved
// levels.
void ColoredBlocker::Serialize(XmlElement element) const { element.Set("color", static_cast<int>(color)); }

void ColoredBlocker::Deserialize(XmlElement element, SlotContent& setting) {
  setting["color"].ItemColor = static_cast<ItemColor>(element.Get<int>("color"));
}

void ColoredBlocker::OnSetupByContentInfo(Slot*, SlotContent& info) { Repaint(info["color"].ItemColor); }

void ColoredBlocker::OnSetup(Slot*) { Repaint(SessionInfo::current->RandomColor()); }

bool ColoredBlocker::IsDamagedBy(ISlotContent& matched) const {
  // Content that isn't a SimpleChip gives null here and does no damage, whatever its colour.
  const auto* chip = matched.As<SimpleChip>();
  return chip && chip->color == color;
}
