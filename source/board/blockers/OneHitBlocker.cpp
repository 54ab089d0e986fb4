/*
 * Plays the destruction cue and ends without waiting for it.
 */
#include "board/blockers/OneHitBlocker.h"

Routine<> OneHitBlocker::Destroying() {
  PlayCue("Destroying");
  co_return;
}
