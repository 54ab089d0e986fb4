/*
 * Bursts whatever layers are left, then plays its own closing cue.
 */
#include "board/blockers/GiantPiggyBank.h"

#include "engine/Classes.h"

template struct Registered<GiantPiggyBank>;

Routine<> GiantPiggyBank::Destroying() {
  OnChangeLayer(0);
  PlayCue("Destroying");
  co_return;
}
