#pragma once

#include "economy/currencies/GlobalPanelBase.h"

// The running season's own currency.
class SeasonalCurrencyManager final : public GlobalPanelBase {
 public:
  double GetValue() const override;

 protected:
  void SetValue(double value) override;
  RegularType Kind() const override { return RegularType::SeasonalCurrency; }
};
