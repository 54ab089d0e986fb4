#pragma once

#include "engine/Component.h"

// What lies behind a level: the garden or, blurred, the room that was last finished or photographed in this run.
class LevelBackdrop final : public Component {
 public:
  void OnEnable() override;
};
