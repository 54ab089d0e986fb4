#pragma once

#include "engine/Component.h"

// What lies behind a level: the garden or, once the player has taken a photo of a room, that one, blurred.
class LevelBackdrop final : public Component {
 public:
  void OnEnable() override;
};
