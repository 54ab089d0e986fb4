#pragma once

#include "economy/shop/ShopCard.h"

// Two of these share a column. All that it gives stands in one line.
class ShopCardSmall final : public ShopCard {
 protected:
  void ShowRewards() override;
};
