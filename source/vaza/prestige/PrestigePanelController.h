#pragma once

#include "economy/currencies/GlobalPanelController.h"

class Slider;

// The counter of the room's prestige: points on the way to the next gift and, once nothing is missing,
// looks on the way to the prize for all of them.
class PrestigePanelController final : public GlobalPanelController {
 public:
  PrestigePanelController() { type = GlobalPanelType::Prestige; }
  void Describe(Fields& f) override;

  // Tells whether something can be claimed.
  void UpdateView();
  void OnClick();

 protected:
  float CountingTime(double from, double to) const override;
  void OnUpdateValue() override;

 private:
  Ref<Slider> bar;
  Ref<SceneObject> notif;
};
