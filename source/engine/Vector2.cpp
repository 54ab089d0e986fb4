/*
 * Steps towards a target without overshooting: from 0 to 10 by 3 gives 3, from 9 exactly 10.
 */
#include "engine/Vector2.h"

float MoveTowards(float from, float to, float step) {
  if (std::abs(to - from) <= step) return to;
  return from + std::copysign(step, to - from);
}

Vector2 MoveTowards(Vector2 from, Vector2 to, float step) {
  const Vector2 way = to - from;
  const float length = way.Length();
  return length <= step ? to : from + way * (step / length);
}
