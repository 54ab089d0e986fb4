/*
 * Carries the bomb's colour through saving, loading and setup; it is stored as the number of the
 * enum value.
 */
#include "board/bombs/ColoredNodeBomb.h"

#include "board/SessionInfo.h"
#include "engine/Classes.h"

template struct Registered<ColoredNodeBomb>;

void ColoredNodeBomb::Serialize(XmlElement element) const { element.Set("color", static_cast<int>(color)); }
void ColoredNodeBomb::Deserialize(XmlElement element, SlotContent& setting) {
  setting["color"].ItemColor = static_cast<ItemColor>(element.Get<int>("color"));
}
void ColoredNodeBomb::OnSetupByContentInfo(Slot*, SlotContent& info) { Repaint(info["color"].ItemColor); }
// A physical colour is kept; with any other value the session draws a random one.
void ColoredNodeBomb::OnSetup(Slot*) {
  Repaint(ItemColorUtils::IsPhysicalColor(color) ? color : SessionInfo::current->RandomColor());
}
