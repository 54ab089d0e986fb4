#pragma once

#include "economy/currencies/GemSpending.h"
#include "economy/currencies/GlobalPanelBase.h"

// Gems buy moves, lives and boosters. Reports hear of every change.
class GemsManager final : public GlobalPanelBase {
 public:
  double GetValue() const override;
  GlobalPanelType Type() const override { return GlobalPanelType::Gem; }
  RegularType Kind() const override { return RegularType::Gem; }

  // Pays a price. With too few gems it opens the shop instead and gives false.
  bool TrySubtract(int amount, GemSpending spending, bool useAnimation = false, std::string_view actionType = {});

 protected:
  void SetValue(double value) override;
  void OnChanged(int amount) override;
};

GemsManager& Gems();
