#pragma once

#include "engine/Component.h"

// The buttons of the in-level boosters. There are none yet.
class BoosterPanel final : public Component {
 public:
  // Draws attention to those that the player owns.
  void TweenAllBoosters() {}
};
