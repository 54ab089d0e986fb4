#pragma once

#include "economy/shop/ShopCard.h"

// Gems with furniture for the design contest, sold while designs are handed in.
class FurnitureOfferCard final : public ShopCard {
 protected:
  void ShowRewards() override;
};
