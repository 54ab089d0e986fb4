/*
 * Starts sound and animation, where present, before IChip::Hit gives the result.
 */
#include "board/blockers/Toaster.h"

#include "engine/Classes.h"

template struct Registered<Toaster>;

int Toaster::Hit(HitReason reason) {
  if (sound) sound->Play("Flashing");
  if (animator) animator->Play("Toaster");
  return IChip::Hit(reason);
}
