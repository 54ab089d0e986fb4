/*
 * Sends rays from the second chip's cell. Prepare notes place and colour while both chips still
 * exist, and Destroying uses only those.
 */
#include "board/bombs/CrossExplosionMix.h"

#include "board/Slot.h"
#include "board/effects/LineExplosionEffect.h"
#include "engine/Classes.h"

template struct Registered<CrossExplosionMix>;

void CrossExplosionMix::Describe(Fields& f) {
  IChipMix::Describe(f);
  BlastLines::Describe(f);
}

void CrossExplosionMix::OnCreateDestroyingEffect(IEffect* effect) {
  if (!effect->As<LineExplosionEffect>()) return;
  ShowRays(*effect);
  effect->Repaint(color);
}

void CrossExplosionMix::Prepare(IChip* firstChip, IChip* secondChip) {
  position = secondChip->slot->position;
  // The first chip comes last, so its colour wins when both have a physical one.
  for (IChip* chip : {secondChip, firstChip})
    if (const auto* colored = chip->As<IColored>(); colored && ItemColorUtils::IsPhysicalColor(colored->color))
      color = colored->color;
}

Routine<> CrossExplosionMix::Destroying() {
  const int directions = static_cast<int>(Sides().size());
  // Two opposite sides make one line: four sides with an offset of 1 count 4 / 2 * 3 = 6.
  Blast::Count({{Status::generate_keys, directions / 2 * (2 * offset + 1)}});
  if (directions > 3) Blast::Count({{Status::combine_drill_drill, 1}});
  co_await RunRays(position, *this, 0, 4, 20, Blast());
}
