/*
 * Makes a particle effect from a template at the given position and destroys it after two seconds
 * of real time, for sparkles and dust alike.
 */
#include "vaza/decoration/DecorBoughtEffect.h"

#include "engine/SceneObject.h"
#include "engine/Templates.h"
#include "engine/Tween.h"

namespace {

void Play(const char* effect, Vector2 position) {
  SceneObject* particles = Templates::Make(effect);
  particles->SetPosition(position);
  After(particles, 2, [particles] { particles->Destroy(); }).RealTime();
}

}  // namespace

void DecorBoughtEffect::Show(Vector2 position) { Play("Effects/Decor Bought Particles", position); }
void DecorBoughtEffect::StirDust(Vector2 feet) { Play("Effects/Dust", feet); }
