#pragma once

#include "economy/currencies/GlobalPanelBase.h"

// Coins buy furniture.
class CoinsManager final : public GlobalPanelBase {
 public:
  double GetValue() const override;
  GlobalPanelType Type() const override { return GlobalPanelType::Money; }
  RegularType Kind() const override { return RegularType::Money; }
  // Tells how to get more; who lacks gems as well is led to the shop.
  static void ShowNotEnoughInfo(bool noGems);

 protected:
  void SetValue(double value) override;
  void OnChanged(int amount) override;
};

CoinsManager& Coins();
