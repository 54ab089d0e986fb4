#pragma once

#include "economy/shop/ShopCard.h"

// A card of the one-day sale: how much it saves, and how many are left.
class BlackFridayCard final : public ShopCard {
 public:
  void Describe(Fields& f) override;

  Ref<Text> ribbonText;
  Ref<Text> limitedText;

 protected:
  void ShowRewards() override;
};
