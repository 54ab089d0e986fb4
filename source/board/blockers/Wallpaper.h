#pragma once

#include "board/blockers/UnitedBlocker.h"

// Torn off strip by strip. With the last strip of one piece its whole region comes down, piece by piece.
class Wallpaper final : public UnitedBlocker {
 public:
  Routine<> Destroying() override;
  int Pieces() const override { return destroying ? 0 : 1; }

 private:
  // Comes down after a piece beside it.
  Routine<> Follow();
};
