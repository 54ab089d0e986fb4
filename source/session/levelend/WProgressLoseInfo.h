#pragma once

#include "engine/Component.h"

// Warns that a lost level costs the progress in an event.
class WProgressLoseInfo final : public Component {
 public:
  void OnEnable() override { IsShowing = true; }
  void OnDisable() override { IsShowing = false; }
  bool IsShowing = false;
};
