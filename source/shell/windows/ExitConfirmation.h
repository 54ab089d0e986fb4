#pragma once

#include "engine/Component.h"

// Asks, when Escape is pressed on a screen from which there is no way back, whether to end the game.
class ExitConfirmation final : public Component {
 public:
  void OnLateFrame() override;  // whatever else Escape can leave comes first
  static void Ask();
};
