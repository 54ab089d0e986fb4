#pragma once

#include "engine/Component.h"

// Daily tasks and those of the story. None are given yet.
class TaskManager final : public Component {
 public:
  void Init() {}
  bool Available() const { return false; }
};
