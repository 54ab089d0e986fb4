#pragma once

#include "economy/offers/OfferButton.h"

// Leads from home to the coupons of the running season.
class CouponButton final : public OfferButton {
 public:
  void OnCreate() override;
  void OnClick() override;

 private:
  void OnEnded() override;
};
