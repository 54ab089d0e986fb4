#pragma once

#include "board/effects/StrikeEffect.h"
#include "foundation/kit/FloatRange.h"

class Trail;

// Flies along a curve, with a trail.
class NodeEffect : public StrikeEffect {
 public:
  void Describe(Fields& f) override;
  void Initialize() override;

  FloatRange speed;          // flights a second
  FloatRange offsetDistace;  // how far the curve bends, and where to in degrees
  FloatRange offsetAngle;

 protected:
  Routine<> Death() override;
  Vector2 GetNewPosition(Vector2 to) override;
  bool CanArrive() const override { return drawnSpeed > 0; }

 private:
  Ref<Trail> trail;
  float drawnSpeed = 0;
  Vector2 offset;
  float time = 1;  // of the flight that is left
};
