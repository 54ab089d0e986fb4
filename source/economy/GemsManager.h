#pragma once

#include "economy/GlobalPanelBase.h"

// Gems buy moves, lives and boosters.
class GemsManager final : public GlobalPanelBase {
 public:
  double GetValue() const override;

 protected:
  void SetValue(double value) override;
  RegularType Kind() const override { return RegularType::Gem; }
};
