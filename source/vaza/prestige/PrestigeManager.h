#pragma once

#include "engine/Component.h"

// Prestige of furnished rooms. None is earned yet.
class PrestigeManager final : public Component {
 public:
  void InitReward() {}
};
