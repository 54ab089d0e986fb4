/*
 * Clears the board in growing rings around the second chip's cell, after a pause of one second and
 * a push on the chips.
 */
#include "board/bombs/NodeExplosionMix.h"

#include <algorithm>

#include "board/Slot.h"
#include "board/bombs/Blast.h"
#include "engine/Classes.h"

template struct Registered<NodeExplosionMix>;

void NodeExplosionMix::Prepare(IChip*, IChip* secondChip) { position = secondChip->slot->position; }

Routine<> NodeExplosionMix::Destroying() {
  co_await Seconds(1);
  Blast::Count({{Status::generate_keys, 20}, {Status::combine_battery_battery, 1}});
  IChip::Explode(object->Position(), 8, 60);
  int farthest = 0;  // no ring is waited for that hits nothing
  for (const Slot* slot : *Slot::allActive) farthest = std::max(farthest, slot->position.EightSideDistanceTo(position));
  Blast blast;
  // Starts at 1, so the centre gets no ring. If the farthest slot is 8 away, the rings take 8 *
  // 0.1 = 0.8 seconds.
  for (int distance = 1; distance <= farthest; ++distance) {
    blast.HitRing(position, distance);
    co_await Seconds(0.1f);
  }
}
