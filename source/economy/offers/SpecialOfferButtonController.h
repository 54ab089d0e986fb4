#pragma once

#include "economy/offers/OfferButton.h"

struct ShopDataRow;

// Leads from home to the special offer in the shop.
class SpecialOfferButtonController final : public OfferButton {
 public:
  void OnFirstFrame() override;
  void OnClick() override;

 private:
  void RenderOffer(const ShopDataRow& row);
};
