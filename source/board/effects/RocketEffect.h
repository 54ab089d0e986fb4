#pragma once

#include <optional>

#include "board/effects/StrikeEffect.h"
#include "foundation/kit/FloatRange.h"

// Flies at an even speed, first a little to the side.
class RocketEffect : public StrikeEffect {
 public:
  void Describe(Fields& f) override;
  void Initialize() override;

  FloatRange speed;  // units a second, more than 1
  FloatRange offsetDistace;
  FloatRange offsetAngle;

 protected:
  Vector2 GetNewPosition(Vector2 to) override;
  bool CanArrive() const override { return drawnSpeed > 1; }

 private:
  float drawnSpeed = 0;
  Vector2 offset;
  std::optional<float> distance;
};
