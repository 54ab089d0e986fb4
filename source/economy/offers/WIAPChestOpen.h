#pragma once

#include "economy/shop/ShopDataRow.h"
#include "engine/Component.h"

class Text;

// The bought chest springs open over the home. Its gems are given when the player takes them.
class WIAPChestOpen final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void Claim();

  Ref<Text> amountText;

 private:
  const ShopDataRow* chest = nullptr;
};
