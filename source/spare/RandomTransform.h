#pragma once

#include "engine/Component.h"
#include "foundation/kit/FloatRange.h"

// Turns and scales its object a little by chance when it is made, so that copies don't look alike.
class RandomTransform final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;

  FloatRange rotationZ;  // degrees
  FloatRange scaleX;
  FloatRange scaleY;
  FloatRange scale;
};
