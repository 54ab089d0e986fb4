#include "board/blockers/Bubble.h"

#include "board/SimpleChip.h"
#include "board/Slot.h"
#include "engine/Classes.h"
#include "session/rules/LevelRule.h"

template struct Registered<Bubble>;

// The chip below takes the hit; what isn't burst by it, such as a crate, keeps the bubble.
int Bubble::Hit(HitReason reason) {
  IChip* chip = slot->chip;
  if (!chip) return 0;
  const auto* destroyable = chip->As<IDestroyable>();
  if (!destroyable || !destroyable->CanDestroy()) return 1;
  return chip->As<SimpleChip>() || chip->As<IBomb>() ? Busted(reason) : chip->Hit(reason);
}

int Bubble::Busted(HitReason reason) {
  StartRoutine(_Destroying(false));
  return slot->chip->Hit(reason) + 1;
}

Routine<> Bubble::Destroying() {
  slot->DetachContent(this);
  slot->gravity = true;
  PlayCue("Destroying");
  LevelRule::RaiseDialogueEvent("bubble_destroyed");
  co_return;
}

int Bubble::CountOnBoard() {
  return Count<Bubble>([](const Bubble* bubble) { return bubble->IsActiveContent() && !bubble->destroying; });
}
