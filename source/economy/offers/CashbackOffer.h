#pragma once

#include <string_view>

#include "engine/RunState.h"

struct ShopDataRow;

// Offers that a purchase opens for a day. None are made yet.
class CashbackOffer {
 public:
  static CashbackOffer& Instance() { return OneARun<CashbackOffer>(); }

  bool OfferIsCurrentlyActive(std::string_view /*id*/) const { return false; }
  // Seconds; below 0 once it is over.
  double GetCountdownTime(std::string_view /*id*/) const { return -1; }
  // Opens the offer that this purchase leads to, if there is one, and gives it.
  const ShopDataRow* CheckToActivateOffer(std::string_view /*purchasedId*/) { return nullptr; }
  void CheckToDeactivateOffer(const ShopDataRow& /*bought*/) {}
};
