/*
 * Gives a NodeBomb a colour and narrows what it strikes. Serialize stores the colour as a number,
 * Deserialize puts it into the slot's setting, and OnSetupByContentInfo paints the bomb from
 * there.
 */
#include "board/NodeGrayBomb.h"

#include "board/SimpleChip.h"
#include "board/Slot.h"
#include "engine/Classes.h"
#include "session/SessionInfo.h"

static const Registered<NodeGrayBomb> registered;

void NodeGrayBomb::Serialize(XmlElement element) const { element.Set("color", static_cast<int>(color)); }
void NodeGrayBomb::Deserialize(XmlElement element, SlotContent& setting) {
  setting["color"].ItemColor = static_cast<ItemColor>(element.Get<int>("color"));
}
void NodeGrayBomb::OnSetupByContentInfo(Slot*, SlotContent& info) { Repaint(info["color"].ItemColor); }
void NodeGrayBomb::OnSetup(Slot*) {
  // Unknown, Uncolored and Universal are all replaced by a random colour.
  if (!ItemColorUtils::IsPhysicalColor(color)) Repaint(SessionInfo::current->RandomColor());
}

std::vector<Slot*> NodeGrayBomb::GetTargets(IChip* secondChip) {
  std::vector<Slot*> targets = NodeBomb::GetTargets(secondChip);
  // Together with another NodeBomb the targets stay as the base gives them.
  if (!secondChip || !secondChip->As<NodeBomb>())
    std::erase_if(targets, [](const Slot* target) {
      const IChip* chip = target->chip;
      // Compares the exact class, so chips derived from SimpleChip are dropped too, as are empty
      // slots.
      return !chip || typeid(*chip) != typeid(SimpleChip);
    });
  return targets;
}
