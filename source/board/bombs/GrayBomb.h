#pragma once

#include "board/IChip.h"

// The bomb of the tap rule: it hits the eight cells around it at once.
class GrayBomb final : public IChip, public IBomb, public ILevelRuleExclusive {
 public:
  void Explode() override;
  Routine<> Destroying() override;
  int DestroyReward() const override { return 3; }
  bool IsCompatibleWith(const LevelRule* rule) const override;
};
