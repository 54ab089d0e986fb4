/*
 * Prepare takes the cell, the colour and the summed rewards from the two chips, so Destroying
 * needs neither of them later. That waits half a second, hits the rings from the inside outwards
 * and shows one score for both bombs.
 */
#include "board/bombs/BigExplosionMix.h"

#include "board/Slot.h"
#include "board/bombs/Blast.h"
#include "board/effects/ScoreEffect.h"
#include "engine/Classes.h"
#include "shell/AudioManager.h"

template struct Registered<BigExplosionMix>;

void BigExplosionMix::Prepare(IChip* firstChip, IChip* secondChip) {
  position = secondChip->slot->position;
  for (IChip* chip : {firstChip, secondChip})
    if (const auto* destroyable = chip->As<IDestroyable>()) score += destroyable->DestroyReward();
  if (const auto* colored = firstChip->As<IColored>()) color = colored->color;
}

Routine<> BigExplosionMix::Destroying() {
  co_await Seconds(0.5f);
  Blast::Count({{Status::generate_keys, 5}, {Status::combine_bomb_bomb, 1}});
  if (AudioManager* audio = AudioManager::Instance())
    audio->PlayOneShot(audio->LoadClip("Sounds/SFX/BombDestroying02"));
  IChip::Explode(object->Position(), 8, 60);
  // One Blast serves all rings, so a large chip that reaches from one ring into the next isn't hit
  // twice.
  Blast blast;
  for (const int distance : {1, 2, 3}) {
    blast.HitRing(position, distance);
    co_await Seconds(0.1f);
  }
  // The cell may have no active slot; then no score is shown.
  if (const Slot* slot = Slot::allActive->At(position))
    ScoreEffect::ShowScore(slot->object->Position(), score, color, 2);
}
