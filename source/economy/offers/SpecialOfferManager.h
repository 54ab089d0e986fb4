#pragma once

#include <string_view>

#include "engine/Component.h"

struct ShopDataRow;

// Offers for a limited time. There are none yet.
class SpecialOfferManager final : public Component {
 public:
  bool IsAnyOfferActiveForButtonID(std::string_view) const { return false; }
  const ShopDataRow* currentActiveOffer = nullptr;
  bool ActivateOfferIfMetRequirement(const ShopDataRow& /*row*/, bool /*isForButton*/) { return false; }
  // Seconds; below 0 once it is over.
  double GetOfferTimeLeft(const ShopDataRow& /*row*/) const { return -1; }
  void BoughtOffer(const ShopDataRow& /*row*/) {}
};
