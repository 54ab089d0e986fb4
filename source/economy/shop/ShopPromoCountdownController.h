#pragma once

#include "engine/Component.h"

class Text;

// On the home's shop button: when the offer that ends next does so.
class ShopPromoCountdownController final : public Component {
 public:
  void Describe(Fields& f) override;
  // Once a second.
  void UpdateView();

  Ref<Text> promoText;
};
