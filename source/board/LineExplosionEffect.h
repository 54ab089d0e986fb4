#pragma once

#include <vector>

#include "board/ParticleEffect.h"
#include "foundation/kit/Side.h"

// A burst with a beam for each ray of the bomb: its child "Effector" and copies of it.
class LineExplosionEffect final : public ParticleEffect {
 public:
  void Initialize() override;
  void SetSides(const std::vector<Side>& sides);

 private:
  Ref<IEffect> effector;
};
