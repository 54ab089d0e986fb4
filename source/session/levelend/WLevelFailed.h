#pragma once

#include "engine/Component.h"

// The page after a lost level. Its buttons try again or go home.
class WLevelFailed final : public Component {
 public:
  void OnEnable() override { isShowing = true; }
  void OnDisable() override { isShowing = false; }
  bool isShowing = false;
};
