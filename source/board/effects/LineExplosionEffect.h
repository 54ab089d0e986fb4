#pragma once

#include <vector>

#include "board/effects/ParticleEffect.h"
#include "foundation/kit/Side.h"

// A burst with a beam for each ray of the bomb: its child "Effector", which lies there hidden, and
// copies of it.
class LineExplosionEffect final : public ParticleEffect {
 public:
  void Initialize() override;
  // Over when the last beam is, too.
  bool IsComplete() override;
  void SetSides(const std::vector<Side>& sides);

 protected:
  void Launch() override;

 private:
  Ref<IEffect> effector;
  std::vector<Ref<IEffect>> beams;
};
