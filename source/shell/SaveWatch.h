#pragma once

#include "engine/Component.h"

// Looks after saves that can't be written, mostly because the disk is full: tries them again every few
// seconds and tells the player for as long as that fails.
class SaveWatch final : public Component {
 public:
  void OnFirstFrame() override;

 private:
  void Look();
};
