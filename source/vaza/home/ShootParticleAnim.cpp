/*
 * Flies a particle effect along a slightly bent line to its target, reports its arrival and
 * destroys its own object. SetSourceAndTarget has to come before Play, whose routine reads both
 * positions as it starts.
 */
#include "vaza/home/ShootParticleAnim.h"

#include <cmath>
#include <numbers>

#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/ParticleSystem.h"
#include "engine/SceneObject.h"

template struct Registered<ShootParticleAnim>;

void ShootParticleAnim::SetSourceAndTarget(Vector2 source, Vector2 target) {
  sourcePos = source;
  targetPos = target;
}

void ShootParticleAnim::Play(Callback<> onComplete) {
  isPlaying = true;
  StartRoutine(Fly(std::move(onComplete)));
}

// The bend grows less with the way that is left, so that the last step ends on the target.
Routine<> ShootParticleAnim::Fly(Callback<> onComplete) {
  constexpr float speed = 12;  // world units a second
  constexpr float bend = 0.2f;
  auto& particles = *object->Get<ParticleSystem>();
  object->SetPosition(sourcePos);
  particles.Play();
  const float way = Distance(sourcePos, targetPos);
  const Vector2 side{sourcePos.x < targetPos.x ? bend : -bend, sourcePos.y > targetPos.y ? bend : -bend};
  // With no way to go the loop doesn't run, which also avoids dividing by zero. Halfway the angle
  // is a quarter of pi, so the bend is 0.2 * 0.71 = 0.14 on each axis.
  for (float left = way; left > 0;) {
    left = std::max(left - speed * Clock::FrameTime(), 0.f);
    const float angle = left / way * std::numbers::pi_v<float> / 2;
    object->SetPosition(Lerp(targetPos, sourcePos, left / way) + side * std::sin(angle));
    co_await NextFrame();
  }
  particles.StopEmitting();
  // Leaves the last particles time to fade before the object goes.
  co_await Seconds(0.5f);
  onComplete();
  isPlaying = false;
  object->Destroy();
}
