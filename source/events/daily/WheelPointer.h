#pragma once

#include "engine/Component.h"

// The pointer over the fortune wheel: each peg bends it, and it swings back on its spring.
class WheelPointer final : public Component {
 public:
  void OnFrame() override;
  // By a wheel that turns so fast, in degrees a second.
  void Kick(float wheelSpeed);

 private:
  float angle = 0;
  float speed = 0;
};
