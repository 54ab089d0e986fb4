#pragma once

#include "engine/Component.h"

// What lies behind a level and the way there: the garden or, blurred, the room that was last finished or photographed
// in this run. Each fifty levels of the way have a garden of their own.
class LevelBackdrop final : public Component {
 public:
  void OnEnable() override;
};
