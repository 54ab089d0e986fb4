/*
 * Joins a coloured chip to the rays of BlastLines. Explode only hits the bomb's own slot, while
 * Destroying runs the blast: it counts the bomb, waits until its clip lets go, sends the rays and
 * then lets the clip finish.
 */
#include "board/bombs/CrossBomb.h"

#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "engine/Classes.h"
#include "engine/Fields.h"

template struct Registered<CrossBomb>;

void CrossBomb::Describe(Fields& f) {
  IChip::Describe(f);
  BlastLines::Describe(f);
  f("animating", animating);
}

void CrossBomb::OnCreateDestroyingEffect(IEffect* effect) { ShowRays(*effect); }
void CrossBomb::Serialize(XmlElement element) const { element.Set("color", static_cast<int>(color)); }
void CrossBomb::Deserialize(XmlElement element, SlotContent& setting) {
  setting["color"].ItemColor = static_cast<ItemColor>(element.Get<int>("color"));
}
void CrossBomb::OnSetupByContentInfo(Slot*, SlotContent& info) { Repaint(info["color"].ItemColor); }
void CrossBomb::OnSetup(Slot*) {
  Repaint(ItemColorUtils::IsPhysicalColor(color) ? color : SessionInfo::current->RandomColor());
}

void CrossBomb::Explode() { slot->HitAndScore(); }

Routine<> CrossBomb::Destroying() {
  // Read before the first wait, so the rays keep this centre whatever becomes of the slot
  // meanwhile.
  const int2 center = slot->position;
  Blast::CountBomb();
  PlayCue("Destroying");
  // If the flag is not set, this passes at once.
  co_await Until([this] { return !animating; });
  co_await RunRays(center, *this, 1, 3, 13, Blast(Blast::Floors::None));
  co_await While([this] { return animator && animator->IsPlaying("Destroying"); });
}
