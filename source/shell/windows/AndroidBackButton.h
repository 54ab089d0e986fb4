#pragma once

#include "engine/Component.h"

// Escape, the back key of phones, presses the button on the same object, unless taps are blocked there.
class AndroidBackButton final : public Component {
 public:
  void OnFrame() override;
};
