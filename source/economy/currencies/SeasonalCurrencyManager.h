/*
 * Plugs the seasonal currency into the shared logic of GlobalPanelBase by naming its types and its
 * stored balance.
 */
#pragma once

#include "economy/currencies/GlobalPanelBase.h"

// The running season's own currency.
class SeasonalCurrencyManager final : public GlobalPanelBase {
 public:
  double GetValue() const override;
  GlobalPanelType Type() const override { return GlobalPanelType::SeasonalCurrency; }
  RegularType Kind() const override { return RegularType::SeasonalCurrency; }

 protected:
  void SetValue(double value) override;
  // True for a loss, false for a gain.
  bool IsReported(bool isGain) const override { return !isGain; }
};

SeasonalCurrencyManager& Coupons();
