#pragma once

#include "board/blockers/UnitedBlocker.h"

// Each piece breaks with its first hit and stays. When all of a region are broken it goes at once.
class WoodConveyor final : public UnitedBlocker {
 public:
  void OnChangeLayer(int newLayer) override;
  Routine<> Destroying() override;
  int Pieces() const override { return isBroken ? 0 : 1; }

 private:
  // Lets the region go when all of it is broken.
  void CheckGraph();

  bool isBroken = false;
};
