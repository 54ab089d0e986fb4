/*
 * Moves a strike to its target along a path that first leans to one side. Initialize draws the
 * speed and the offset once; the base loop then asks for a new position each frame.
 */
#include "board/effects/RocketEffect.h"

#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Random.h"

template struct Registered<RocketEffect>;

void RocketEffect::Describe(Fields& f) {
  StrikeEffect::Describe(f);
  f("speed", speed)("offsetDistace", offsetDistace)("offsetAngle", offsetAngle);
}

void RocketEffect::Initialize() {
  StrikeEffect::Initialize();
  drawnSpeed = Random::Range(speed.min, speed.max);
  const float angle = Random::Range(offsetAngle.min, offsetAngle.max);
  offset = Vector2{Random::Range(offsetDistace.min, offsetDistace.max), 0}.Rotated(angle);
}

// It aims beside the target, and less so the closer it comes.
Vector2 RocketEffect::GetNewPosition(Vector2 to) {
  const Vector2 place = object->Position();
  const float step = drawnSpeed * Clock::FrameTime();
  if (place == to) offset = {};  // it may start there
  // The first call fixes the ratio of way to offset: 10 units of way and an offset of 2 give 5, so
  // a later step of 0.5 takes 0.1 off the offset.
  if (!distance)
    distance = offset == Vector2() ? 0 : Distance(place, to) / offset.Length();
  else if (*distance > 0)
    offset = MoveTowards(offset, {}, step / *distance);
  return MoveTowards(place, to + offset, step);
}
