#pragma once

#include "economy/offers/OfferButton.h"

// Leads from home to the monthly pass, while it is on sale.
class MonthlyPassOfferButton final : public OfferButton {
 public:
  void OnCreate() override;
  void OnClick() override;

 private:
  void RenderOffer();
};
