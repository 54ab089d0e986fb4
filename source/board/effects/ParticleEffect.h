#pragma once

#include "board/effects/IEffect.h"

class ParticleSystem;

// Bursts of particles, over when the longest has ended.
class ParticleEffect : public IEffect, public ISounded {
 public:
  bool IsComplete() override;
  std::vector<std::string> GetSoundNames() const override { return {"Destroying"}; }

 protected:
  void Launch() override;
  static float GetDuration(const ParticleSystem& particles);

 private:
  double deathTime = 0;
};
