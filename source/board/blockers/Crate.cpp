#include "board/blockers/Crate.h"

#include "engine/Classes.h"

static const Registered<Crate> registered;

Routine<> Crate::Destroying() {
  OnChangeLayer(0);
  if (sound) sound->Play("Destroying");
  co_return;
}
