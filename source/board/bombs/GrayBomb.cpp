/*
 * Hits the neighbouring cells in one go, with a push on the chips around and a clip that runs on
 * afterwards.
 */
#include "board/bombs/GrayBomb.h"

#include "board/Slot.h"
#include "board/bombs/Blast.h"
#include "engine/Classes.h"
#include "session/rules/MatchClickRule.h"

template struct Registered<GrayBomb>;

void GrayBomb::Explode() { slot->HitAndScore(); }

Routine<> GrayBomb::Destroying() {
  Blast::CountBomb();
  IChip::Explode(object->Position(), 3, 100);
  PlayCue("Destroying");
  Blast blast(Blast::Floors::None);
  for (const Side side : Utils::allSides) blast.Hit(slot->position + side);
  // All hits are done by now; the wait only keeps the routine going until the clip ends.
  co_await While([this] { return animator && animator->IsPlaying("Destroying"); });
}

bool GrayBomb::IsCompatibleWith(const LevelRule* rule) const {
  return dynamic_cast<const MatchClickRule*>(rule) != nullptr;
}
