#include "board/blockers/GiantPiggyBank.h"

#include "engine/Classes.h"

static const Registered<GiantPiggyBank> registered;

Routine<> GiantPiggyBank::Destroying() {
  OnChangeLayer(0);
  PlayCue("Destroying");
  co_return;
}
