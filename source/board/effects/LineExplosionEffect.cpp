/*
 * Adds one beam for each side to a particle burst. Initialize finds the hidden child, SetSides
 * copies it and turns the copies, and the effect is complete when burst and beams are.
 */
#include "board/effects/LineExplosionEffect.h"

#include <algorithm>

#include "engine/Classes.h"
#include "engine/Log.h"
#include "engine/SceneObject.h"

template struct Registered<LineExplosionEffect>;

void LineExplosionEffect::Initialize() {
  const SceneObject* child = object->Find("Effector");
  effector = child ? child->Get<IEffect>() : nullptr;
  ParticleEffect::Initialize();
}

void LineExplosionEffect::SetSides(const std::vector<Side>& sides) {
  if (!effector) return;
  const SceneObject& hidden = *effector->object;
  for (const Side side : sides) {
    // The hidden child itself is never shown, so it stays a clean pattern for each copy.
    SceneObject* beam = hidden.Copy(hidden.Parent());
    beam->SetRotation(Utils::ToAngle(side));
    beam->SetActive(true);
    // Nothing here calls Play; a beam starts by itself on its first frame.
    beams.push_back(beam->Get<IEffect>());
  }
}

void LineExplosionEffect::Launch() {
  ParticleEffect::Launch();
  if (!effector) Log::Error("[LineExplosionEffect] " + object->name + " has no child Effector");
}

bool LineExplosionEffect::IsComplete() {
  const auto isOver = [](const Ref<IEffect>& beam) { return !beam || beam->IsComplete(); };
  // Without the child it is complete at once, so it doesn't linger.
  return !effector || (ParticleEffect::IsComplete() && std::all_of(beams.begin(), beams.end(), isOver));
}
