#include "economy/offers/OfferPeriod.h"

#include "economy/shop/ShopDataRow.h"
#include "engine/Clock.h"
#include "foundation/SaveManager.h"

double OfferPeriod::TimeLeft(const SpecialOffer& offer, const ShopDataRow& row) {
  return offer.lastShown.AddMinutes(row.Duration) - Clock::UtcNow();
}

bool OfferPeriod::RunsOrRestarts(SpecialOffer& offer, const ShopDataRow& row) {
  const double left = TimeLeft(offer, row);
  if (left > 0) return true;
  if (row.RestockCooldown <= 0 || -left < row.RestockCooldown * 60) return false;
  offer.lastShown = Clock::UtcNow();
  SaveManager::SaveGame();
  return true;
}
