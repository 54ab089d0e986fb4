/*
 * Starts the particle systems below it and sets the time of its end by the longest; before Launch
 * that time is 0.
 */
#include "board/effects/ParticleEffect.h"

#include <algorithm>

#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/ParticleSystem.h"
#include "engine/SceneObject.h"

template struct Registered<ParticleEffect>;

bool ParticleEffect::IsComplete() { return Clock::Time() >= deathTime; }

void ParticleEffect::Launch() {
  if (sound) sound->Play("Destroying");
  float duration = 0.5f;
  for (ParticleSystem* particles : object->GetAllBelow<ParticleSystem>(true)) {
    if (!particles->IsPlaying()) particles->Play();
    // A duration of 1 with a lifetime.y of 0.8 gives 1.8 seconds; half a second is the least.
    duration = std::max(duration, GetDuration(*particles));
  }
  deathTime = Clock::Time() + duration;
}

float ParticleEffect::GetDuration(const ParticleSystem& particles) { return particles.duration + particles.lifetime.y; }
