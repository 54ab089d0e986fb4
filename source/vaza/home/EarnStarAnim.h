#pragma once

#include "engine/Component.h"
#include "engine/Vector2.h"

// A star that was won turns up and flies to its box. Its object lives for one flight.
class EarnStarAnim final : public Component {
 public:
  // Places in the world.
  void Play(Vector2 source, Vector2 target, bool withBonus);

 private:
  Routine<> PlayAnim(Vector2 target, bool withBonus);
};
