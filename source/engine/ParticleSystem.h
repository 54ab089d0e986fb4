#pragma once

#include <cstdint>
#include <random>
#include <vector>

#include "engine/Drawable.h"

struct Sprite;

// A burst or a stream of small sprites. Hiding and showing its object starts it again.
class ParticleSystem final : public Drawable {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;
  void OnDisable() override;
  void Draw(Painter& painter) override;
  Box Bounds() const override;

  void Play(std::uint32_t seed = 0);
  void StopEmitting();
  bool IsPlaying() const;

  const Sprite* sprite = nullptr;
  bool playsAtStart = true;
  bool loops = false;
  float duration = 1;      // for how long it emits
  int burst = 0;           // particles at once at the start
  float rate = 0;          // particles a second
  Vector2 lifetime{1, 1};  // seconds, from and to; so are the other pairs
  Vector2 speed{1, 1};     // units a second
  Vector2 direction{0, 360};
  Vector2 startSize{0.3f, 0.3f};
  float growth = 0;        // share of its life in which a particle grows to its start size
  float endSize = 0;       // share of the start size
  Vector2 spin;            // degrees a second
  float gravity = 0;
  float drag = 0;          // share of the speed lost in a second
  Vector2 area;            // where particles are born, around the object
  bool trails = false;     // particles stay behind when the object moves
  Color endColor{1, 1, 1, 0};

  // The engine's part of a frame.
  static void StepAll();

 private:
  struct Particle {
    Vector2 position, velocity;
    float age, life, size, rotation, spin;
  };
  void Step(float seconds);
  void Emit();
  float Between(Vector2 range);

  std::vector<Particle> particles;
  std::minstd_rand chance;  // of its own, so that the game's stays as it is
  float time = 0;
  float toEmit = 0;
  bool emits = false;
};
