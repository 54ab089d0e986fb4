/*
 * Takes the sand off its slot when it is destroyed, lets the slot's content fall again and has the
 * shared floor redrawn.
 */
#include "board/blockers/Sand.h"

#include "board/Project.h"
#include "board/Slot.h"
#include "engine/Classes.h"
#include "engine/Fields.h"

template struct Registered<Sand>;

void Sand::Describe(Fields& f) {
  IBlock::Describe(f);
  SharedFloor::Describe(f);
}

Routine<> Sand::Destroying() {
  PlayCue("Destroying");
  slot->DetachContent(this);
  slot->gravity = true;
  // The chip that was covered is seen from now on, so it gets its full size whatever its scale
  // was.
  if (slot->chip) slot->chip->object->SetLocalScale(1);
  Rebuild();
  // Reports how many are left, without those on their way out.
  Project::onChipEndDestroy(Count<Sand>([](const Sand* other) { return !other->destroying; }), "Sand");
  co_return;
}
