/*
 * Hits each active slot in the row and the column of the second chip. Prepare stores that position
 * for Destroying, so it has to run first.
 */
#include "board/CrossExplosionMix.h"

#include "board/Slot.h"
#include "engine/Classes.h"

static const Registered<CrossExplosionMix> registered;

void CrossExplosionMix::Describe(Fields& f) { IChipMix::Describe(f); }
void CrossExplosionMix::OnCreateDestroyingEffect(IEffect*) {}
void CrossExplosionMix::Prepare(IChip*, IChip* secondChip) { position = secondChip->slot->position; }

Routine<> CrossExplosionMix::Destroying() {
  for (Slot* slot : *Slot::allActive)
    if (slot->x() == position.x || slot->y() == position.y) slot->HitAndScore(HitReason::BombExplosion);
  co_return;
}
