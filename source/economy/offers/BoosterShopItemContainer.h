#pragma once

#include <string_view>

#include "engine/Component.h"

class Button;
class Text;

// One offer of the booster shop, sold once.
class BoosterShopItemContainer final : public Component {
 public:
  void Describe(Fields& f) override;
  void Show(int slot);
  void Buy();

  Ref<SceneObject> boosterShopItemTemplate;
  Ref<Button> buyButton;

 private:
  void UpdateView();
  int currentIndex = 0;
};
