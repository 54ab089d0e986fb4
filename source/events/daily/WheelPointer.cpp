/*
 * Moves one angle like a damped spring: Kick gives it speed, and OnFrame lets it swing back to
 * zero.
 */
#include "events/daily/WheelPointer.h"

#include <algorithm>
#include <cmath>

#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/SceneObject.h"

template struct Registered<WheelPointer>;

// A weaker kick doesn't slow a pointer that is already faster. A wheel at 100 degrees a second
// gives 260 + 160 = 420.
void WheelPointer::Kick(float wheelSpeed) { speed = std::max(speed, 260 + 1.6f * wheelSpeed); }

void WheelPointer::OnFrame() {
  constexpr float leastAngle = -26, greatestAngle = 75;
  constexpr float spring = 700, damping = 22, rest = 0.1f;
  if (angle == 0 && speed == 0) return;
  // A long frame counts as a thirtieth of a second at most, as too large a step would make the
  // spring overshoot wildly.
  const float seconds = std::min(Clock::RealFrameTime(), 1 / 30.f);
  speed -= (spring * angle + damping * speed) * seconds;
  angle = std::clamp(angle + speed * seconds, leastAngle, greatestAngle);
  // Close to rest it is set to exactly zero, which lets the check above skip the frames that
  // follow.
  if (std::abs(angle) < rest && std::abs(speed) < 1) angle = speed = 0;
  object->SetLocalRotation(angle);
}
