#pragma once

#include "engine/Component.h"

// Daily tasks and those of the story. None are given yet.
class TaskManager final : public Component {
 public:
  void Init() {}
  bool Available() const { return false; }
  bool AnyRewardCanClaim() const { return false; }
  // One was finished since the player looked last.
  bool anyTaskCompleted = false;
};
