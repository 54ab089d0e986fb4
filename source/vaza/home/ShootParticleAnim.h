#pragma once

#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/Vector2.h"

// Sparks that fly from one place to another on a bent way, tell that they have come, and go.
class ShootParticleAnim final : public Component {
 public:
  // Places in the world.
  void SetSourceAndTarget(Vector2 source, Vector2 target);
  void Play(Callback<> onComplete);
  bool IsPlaying() const { return isPlaying; }

 private:
  Routine<> Fly(Callback<> onComplete);

  Vector2 sourcePos;
  Vector2 targetPos;
  bool isPlaying = false;
};
