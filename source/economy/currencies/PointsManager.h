#pragma once

#include "economy/currencies/GlobalPanelBase.h"
#include "foundation/EventBusData.h"

// Reward points: purchases bring them, and they are exchanged for surprises. They also come and go by
// the event bus.
class PointsManager final : public GlobalPanelBase {
 public:
  void OnCreate() override;
  double GetValue() const override;
  GlobalPanelType Type() const override { return GlobalPanelType::Point; }

 protected:
  void SetValue(double value) override;
  bool IsReported(bool) const override { return false; }

 private:
  void OnAdd(EventBusData::PointsManagerAddData points);
  void OnSubtract(EventBusData::PointsManagerSubstractData points);
};

PointsManager& Points();
