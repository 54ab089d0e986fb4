#pragma once

#include <string_view>

#include "engine/RunState.h"

struct ShopDataRow;

// A purchase can open a cheaper offer for a day. Several may run; the player's record has them in the
// order in which they began. Without the server's time none counts as running.
class CashbackOffer {
 public:
  static CashbackOffer& Instance() { return OneARun<CashbackOffer>(); }
  // Goes on with the record's offers.
  void Init();

  bool OfferIsCurrentlyActive(std::string_view id) const;
  // Seconds; below 0 once it is over.
  double GetCountdownTime(std::string_view id) const;
  // Opens the offer that this purchase leads to, if there is one, and gives it.
  const ShopDataRow* CheckToActivateOffer(std::string_view purchasedId);
  // Ends the offer that was bought.
  void CheckToDeactivateOffer(const ShopDataRow& bought);
};
