/*
 * Opens, times and ends the offers that follow a purchase, all kept in one saved list. A purchase
 * is matched against the CashbackFrom of the shop rows, and the row found is saved with its start
 * time; how long it runs comes from the row itself. Changes to the list go through StoreCashback,
 * which sorts and saves it.
 */
#include "economy/offers/CashbackOffer.h"

#include <algorithm>

#include "economy/shop/ShopData.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"

namespace {

std::vector<CashbackPromoData>& SavedCashback() { return SaveManager::privateData().cashbackPromoOffer; }

const CashbackPromoData* FindCashback(std::string_view id) {
  const auto found = std::ranges::find(SavedCashback(), id, &CashbackPromoData::id);
  return found != SavedCashback().end() ? &*found : nullptr;
}

void StoreCashback() {
  std::ranges::stable_sort(SavedCashback(), {}, &CashbackPromoData::startDate);
  SaveManager::SaveGame();
}

// An id without a cashback row counts as over, so the cleaning removes it. With a Duration of 1440
// minutes and a start 600 minutes ago, 840 minutes or 50400 seconds are left.
double TimeLeft(const CashbackPromoData& offer) {
  const ShopDataRow* row = ShopData::Find(offer.id);
  if (!row || row->Variety != ShopVariety::CashbackPromo) return -1;
  return offer.startDate.AddMinutes(row->Duration) - outside->now();
}

// What is over can only be told once the time is known.
void CleanUnusedOffers() {
  if (!outside->isServerTimeKnown()) return;
  if (std::erase_if(SavedCashback(), [](const CashbackPromoData& offer) { return TimeLeft(offer) < 0; }) > 0)
    StoreCashback();
}

}  // namespace

void CashbackOffer::Init() {
  PrivateData& player = SaveManager::privateData();
  if (player.activeCashbackPromo) {
    // A single offer kept outside the list is moved into it, and its old place is emptied so that
    // this happens once.
    SavedCashback().push_back(*std::exchange(player.activeCashbackPromo, {}));
    StoreCashback();
  }
  CleanUnusedOffers();
}

double CashbackOffer::GetCountdownTime(std::string_view id) const {
  const CashbackPromoData* offer = outside->isServerTimeKnown() ? FindCashback(id) : nullptr;
  return offer ? TimeLeft(*offer) : -1;
}

bool CashbackOffer::OfferIsCurrentlyActive(std::string_view id) const { return GetCountdownTime(id) >= 0; }

// One that runs is told of again, but doesn't begin anew.
const ShopDataRow* CashbackOffer::CheckToActivateOffer(std::string_view purchasedId) {
  // An offer that is itself running leads to no further one. This must therefore be asked before
  // CheckToDeactivateOffer removes the bought offer.
  if (OfferIsCurrentlyActive(purchasedId) || !outside->isServerTimeKnown()) return nullptr;
  // Removes expired entries first; one with the same id would otherwise pass for a running offer
  // and keep a new one from starting.
  CleanUnusedOffers();
  const auto leadsTo = std::ranges::find(ShopData::Rows(), purchasedId, &ShopDataRow::CashbackFrom);
  if (leadsTo == ShopData::Rows().end()) return nullptr;
  if (!FindCashback(leadsTo->Id)) {
    SavedCashback().push_back({leadsTo->Id, outside->now()});
    StoreCashback();
  }
  return &*leadsTo;
}

void CashbackOffer::CheckToDeactivateOffer(const ShopDataRow& bought) {
  if (!OfferIsCurrentlyActive(bought.Id)) return;
  WrapperClass::LogEvent("Bought CashbackOffer", {{"Offer", bought.Id}});
  std::erase_if(SavedCashback(), [&](const CashbackPromoData& offer) { return offer.id == bought.Id; });
  StoreCashback();
}
