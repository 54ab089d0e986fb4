#pragma once

#include "economy/currencies/GlobalPanelBase.h"

// Points of the free decoration.
class PointsManager final : public GlobalPanelBase {
 public:
  double GetValue() const override;

 protected:
  void SetValue(double value) override;
};
