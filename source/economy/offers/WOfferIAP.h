#pragma once

#include "economy/offers/OfferWindow.h"
#include "economy/shop/IBlockClick.h"

// Sells the special offer that runs, such as the starter pack.
class WOfferIAP final : public OfferWindow, public IBlockClick {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;  // const ShopDataRow*
  void OnButtonClick(std::string_view name) override;

  Ref<Text> priceText;
  Ref<Text> valueText;   // the price before
  Ref<Text> ribbonText;  // how much it saves

 private:
  const ShopDataRow* currentOffer = nullptr;
};
