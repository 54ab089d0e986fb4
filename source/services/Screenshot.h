#pragma once

#include "engine/Component.h"

// Pictures of the screen for sharing. None are taken yet.
class Screenshot final : public Component {
 public:
  bool HasPicture() const { return false; }
};
