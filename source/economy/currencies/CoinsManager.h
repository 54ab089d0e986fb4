#pragma once

#include "economy/currencies/GlobalPanelBase.h"

// Coins buy furniture.
class CoinsManager final : public GlobalPanelBase {
 public:
  double GetValue() const override;

 protected:
  void SetValue(double value) override;
  RegularType Kind() const override { return RegularType::Money; }
};
