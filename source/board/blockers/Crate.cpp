/*
 * Breaks a crate by taking it down to layer 0 and playing its own sound.
 */
#include "board/blockers/Crate.h"

#include "engine/Classes.h"

template struct Registered<Crate>;

Routine<> Crate::Destroying() {
  OnChangeLayer(0);
  if (sound) sound->Play("Destroying");
  co_return;
}
