#include "board/effects/NodeEffect.h"

#include <algorithm>

#include "board/effects/Trail.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Random.h"

template struct Registered<NodeEffect>;

void NodeEffect::Describe(Fields& f) {
  StrikeEffect::Describe(f);
  f("speed", speed)("offsetDistace", offsetDistace)("offsetAngle", offsetAngle);
}

void NodeEffect::Initialize() {
  StrikeEffect::Initialize();
  trail = object->GetBelow<Trail>();
  // Flights differ by more than the template says.
  constexpr float moreSpeed = 0.5f, moreDistance = 3.5f;
  drawnSpeed = Random::Range(speed.min, speed.max + moreSpeed);
  const float angle = Random::Range(offsetAngle.min, offsetAngle.max);
  offset = Vector2{Random::Range(offsetDistace.min, offsetDistace.max + moreDistance), 0}.Rotated(angle);
}

// From the start it bends out along the offset and ends exactly on the target.
Vector2 NodeEffect::GetNewPosition(Vector2 to) {
  time = std::max(0.f, time - Clock::FrameTime() * drawnSpeed);
  return Lerp(to + offset * time, startPosition, time);
}

// The trail runs out behind it.
Routine<> NodeEffect::Death() {
  if (trail) co_await Seconds(trail->seconds);
}
