#pragma once

#include "engine/Component.h"

// The counter of the room's prestige. None is earned yet.
class PrestigePanelController final : public Component {
 public:
  void UpdateValueToActualTotalValue() {}
  // Tells whether something can be claimed.
  void UpdateView() {}
};
