#pragma once

#include "economy/currencies/GlobalPanelBase.h"

// Prestige of the room that the player is in: a point for each kind of furniture in it.
class PrestigeManager final : public GlobalPanelBase {
 public:
  void InitReward() {}
  // Something can be claimed in this room.
  bool CanClaimReward() const { return false; }
  double GetValue() const override { return 0; }
  GlobalPanelType Type() const override { return GlobalPanelType::Prestige; }

 protected:
  void SetValue(double) override {}
  CloudValues CloudCopy() const override { return {}; }
};
