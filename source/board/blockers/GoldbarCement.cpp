/*
 * Starts an endless routine at setup that plays the idle animation again after each random pause
 * of a few seconds.
 */
#include "board/blockers/GoldbarCement.h"

#include "engine/Ambience.h"
#include "engine/Classes.h"
#include "engine/Random.h"

template struct Registered<GoldbarCement>;

void GoldbarCement::OnSetupByContentInfo(Slot* at, SlotContent& info) {
  LayeredBlocker::OnSetupByContentInfo(at, info);
  StartRoutine(Sparkle());
}

Routine<> GoldbarCement::Sparkle() {
  for (;;) {
    co_await Seconds(static_cast<float>(Random::Range(2, 4)));
    // When Ambience lets things rest, this turn is left out, but the loop goes on and asks again
    // after the next pause.
    if (animator && !Ambience::MayRest()) animator->Play("Idle");
  }
}
