/*
 * Works out an offer's remaining time from its saved start, and restarts it after its rest.
 */
#include "economy/offers/OfferPeriod.h"

#include <algorithm>

#include "economy/shop/ShopDataRow.h"
#include "engine/Clock.h"
#include "foundation/SaveManager.h"

// No longer than it runs, also when the clock was turned back.
double OfferPeriod::TimeLeft(const SpecialOffer& offer, const ShopDataRow& row) {
  return std::min(offer.lastShown.AddMinutes(row.Duration) - Clock::UtcNow(), row.Duration * 60.);
}

bool OfferPeriod::RunsOrRestarts(SpecialOffer& offer, const ShopDataRow& row) {
  const double left = TimeLeft(offer, row);
  if (left > 0) return true;
  // Both spans are minutes: with 60 to run and 120 to rest, it can return 180 after its start;
  // without a cooldown, not at all.
  if (row.RestockCooldown <= 0 || -left < row.RestockCooldown * 60) return false;
  offer.lastShown = Clock::UtcNow();
  SaveManager::SaveGame();
  return true;
}
