#pragma once

#include "engine/Component.h"
#include "foundation/GlobalPanelType.h"

class GlobalPanelController;

// Keeps a counter above the window it sits on, so that players see what they have while they choose. It makes
// way for one that a window above brings, such as the shop.
class WindowBalance final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;
  void OnDisable() override;
  void OnFrame() override;

  GlobalPanelType type = GlobalPanelType::Gem;
  int opensAt = 0;       // levels to win until there is something to buy
  bool isAlone = false;  // no other counter is on the screen

 private:
  Ref<GlobalPanelController> shown;
  bool isCovered = false;
};
