/*
 * Keeps small sprites in motion: Play seeds the chance and emits the burst, StepAll moves the
 * enabled systems once a frame, and Draw and Bounds read the particles as the last step left them.
 * Enabled systems stand in one shared list, which OnEnable and OnDisable keep. With trails,
 * particles are held in world units instead of the object's own, and Emit, Step, Draw and Bounds
 * have to agree on that.
 */
#include "engine/ParticleSystem.h"

#include <algorithm>

#include "engine/Ambience.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Painter.h"
#include "engine/RunState.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"

template struct Registered<ParticleSystem>;

namespace {
RunState<std::vector<Ref<ParticleSystem>>> systems;
RunState<std::uint32_t> nextSeed(1);
// Longer frames are cut up: 0.12 seconds become steps of 0.05, 0.05 and 0.02.
constexpr float longestStep = 0.05f;
}  // namespace

void ParticleSystem::Describe(Fields& f) {
  Drawable::Describe(f);
  f("sprite", sprite)("playsAtStart", playsAtStart)("loops", loops)("duration", duration)("burst", burst)("rate", rate);
  f("lifetime", lifetime)("speed", speed)("direction", direction)("startSize", startSize)("growth", growth)("endSize",
                                                                                                            endSize);
  f("spin", spin)("gravity", gravity)("drag", drag)("area", area)("trails", trails)("endColor", endColor);
}

void ParticleSystem::OnEnable() {
  systems->push_back(this);
  if (playsAtStart) Play();
}

void ParticleSystem::OnDisable() {
  std::erase(*systems, this);
  particles.clear();
  emits = false;
}

// Seed 0 takes the next number of a shared count; another seed repeats its own draws. With trails
// the burst is born where the object is now, so move the object before the call.
void ParticleSystem::Play(std::uint32_t seed) {
  chance.seed(seed ? seed : (*nextSeed)++);
  particles.clear();
  time = toEmit = 0;
  emits = true;
  if (loops) Ambience::Wake();
  for (int i = 0; i < burst; ++i) Emit();
}

void ParticleSystem::StopEmitting() { emits = false; }
// Stays true after StopEmitting until the last particle has died.
bool ParticleSystem::IsPlaying() const { return emits || !particles.empty(); }

void ParticleSystem::StepAll() {
  // Goes through a copy, so that the loop holds if systems come or go meanwhile; a Ref to a
  // removed one tests false.
  for (const Ref<ParticleSystem>& system : std::vector(*systems))
    if (system)
      for (float left = Clock::FrameTime(); left > 0; left -= longestStep) system->Step(std::min(left, longestStep));
}

float ParticleSystem::Between(Vector2 range) {
  return Lerp(range.x, range.y,
              static_cast<float>(chance() - chance.min()) / static_cast<float>(chance.max() - chance.min()));
}

void ParticleSystem::Emit() {
  // Each value takes a draw of its own, so another order here changes what a given seed shows.
  const Vector2 at{Between({-area.x / 2, area.x / 2}), Between({-area.y / 2, area.y / 2})};
  const Vector2 velocity = Vector2{Between(speed), 0}.Rotated(Between(direction));
  Particle particle{
      at, velocity, 0, Between(lifetime), Between(startSize), spin == Vector2() ? 0 : Between({0, 360}), Between(spin)};
  if (trails) {
    const Matrix world = object->WorldMatrix();
    particle.position = world * at;
    particle.velocity = world.Turn(velocity);
    particle.size *= object->WorldScale().x;
  }
  particles.push_back(particle);
}

void ParticleSystem::Step(float seconds) {
  const float fall = gravity * seconds * (trails ? object->WorldScale().y : 1);
  for (Particle& particle : particles) {
    particle.age += seconds;
    // Held at 0, since a drag of 30 over 0.05 seconds would give -0.5 and turn the particle round.
    particle.velocity *= std::max(0.f, 1 - drag * seconds);
    particle.velocity.y -= fall;
    particle.position += particle.velocity * seconds;
    particle.rotation += particle.spin * seconds;
  }
  std::erase_if(particles, [](const Particle& particle) { return particle.age >= particle.life; });
  // While a loop rests, its time stands still too; particles already born live on.
  if (!emits || (loops && Ambience::MayRest())) return;

  time += seconds;
  // The fraction is carried over: at a rate of 30, a step of 0.05 adds 1.5, so one is born and 0.5
  // waits.
  for (toEmit += rate * seconds; toEmit >= 1; --toEmit) Emit();
  if (time < duration) return;
  emits = loops;
  time = 0;
  if (loops)
    for (int i = 0; i < burst; ++i) Emit();
}

void ParticleSystem::Draw(Painter& painter) {
  if (!sprite) return;
  // The painter works in the object's units, so the inverse cancels the object's place for
  // particles held in world units.
  if (trails) painter.Push(object->WorldMatrix().Inverse());
  const float longer = std::max(sprite->size.x, sprite->size.y);
  for (const Particle& particle : particles) {
    const float part = particle.age / particle.life;
    // With a growth of 0.2 and an endSize of 0.5, a particle has half its size at 0.1 of its life
    // and 0.75 of it at 0.6. A growth of 0 never reaches the division.
    const float size =
        particle.size * (part < growth ? part / growth : Lerp(1.f, endSize, (part - growth) / (1 - growth)));
    painter.Push(Matrix::Pose(particle.position, particle.rotation, {1, 1}));
    // The sprite's longer side gets the particle's size, and the other keeps its proportion.
    painter.Draw(*sprite, Box::Around({}, sprite->size * (size / longer)), color * Lerp(Color{}, endColor, part));
    painter.Pop();
  }
  if (trails) painter.Pop();
}

Box ParticleSystem::Bounds() const {
  Box bounds;
  const Matrix toObject = trails ? object->WorldMatrix().Inverse() : Matrix();
  for (const Particle& particle : particles) bounds = bounds.With(toObject * particle.position);
  return bounds;
}
