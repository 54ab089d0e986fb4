#pragma once

#include "economy/offers/OfferWindow.h"

// Points at an offer of the shop that was made because the player reached something: a hundredth level, or
// a finished room.
class WLuckyDeal final : public OfferWindow {
 public:
  void InitWithData(const std::any& data) override;  // const ShopDataRow*
  void OnButtonClick(std::string_view name) override;
};
