#pragma once

#include "engine/Component.h"

// Fills the part of the screen that no notch covers; what hangs on its edges stays visible. Its parent
// covers the whole screen.
class SafeAreaPanel final : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override;

 private:
  void Refresh();
};
