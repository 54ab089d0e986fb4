/*
 * Chooses which limited-time shop row is on sale, and keeps the starts and purchase counts in the
 * saved record. Opening the home leads through the requirements to ValidateOffer, which starts a
 * new offer, continues or restarts a saved one, or refuses it; Announce then makes it the current
 * one. Purchases come back through purchaseGiven to BoughtOffer. OnCreate must collect the rows
 * first, as the searches for an offer go through allOffers.
 */
#include "economy/offers/SpecialOfferManager.h"

#include <algorithm>

#include "economy/offers/CashbackOffer.h"
#include "economy/offers/IAPChest.h"
#include "economy/offers/MonthlyPassOffer.h"
#include "economy/offers/OfferPeriod.h"
#include "economy/shop/IAPManager.h"
#include "economy/shop/ShopData.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "foundation/Requirements.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"

template struct Registered<SpecialOfferManager>;

SpecialOfferManager& SpecialOffers() { return *Core::Instance()->specialOfferManager; }

namespace {

std::vector<SpecialOffer>& SavedOffers() { return SaveManager::privateData().specialOffers; }

// The pointer leads into the saved list, so it may not be used after ActivateOffer has appended to
// that list.
SpecialOffer* FindSaved(const ShopDataRow& row) {
  const auto found = std::ranges::find(SavedOffers(), row.Id, &SpecialOffer::offerID);
  return found != SavedOffers().end() ? &*found : nullptr;
}

}  // namespace

void SpecialOfferManager::OnCreate() {
  for (const ShopDataRow& row : ShopData::Rows())
    if (row.Variety == ShopVariety::SpecialOffer && !row.Has("monthly_pass")) allOffers.push_back(&row);
  // Records whose row has left the shop's table are dropped.
  std::erase_if(SavedOffers(), [](const SpecialOffer& offer) { return !ShopData::Find(offer.offerID); });
}

// By now there are purchases: the offers say how theirs are given.
void SpecialOfferManager::OnFirstFrame() {
  IAPManager& purchases = Purchases();
  IAPChest::Instance().Init(purchases);
  MonthlyPassOffer::Instance().Init(purchases);
  CashbackOffer::Instance().Init();
  purchases.purchaseGiven.Add(this, [this](const ShopDataRow& row) {
    BoughtOffer(row);
    CashbackOffer::Instance().CheckToDeactivateOffer(row);
  });
}

void SpecialOfferManager::OnRecordReplaced() {
  currentActiveOffer = nullptr;
  IAPChest::Instance().Forget();
  MonthlyPassOffer::Instance().Forget();
  CashbackOffer::Instance().Init();
}

// --- Starting

bool SpecialOfferManager::ActivateAvailableOfferForButtonID() {
  if (MonthlyPassOffer::Instance().IsActive()) return false;
  const auto isValid = [this](const ShopDataRow* row) { return FindSaved(*row) && ValidateOffer(*row, true); };
  // Rows whose requirements are met go first; after them come offers that ran before, whose
  // requirements may no longer hold. The search stops at the first that counts as valid.
  return std::ranges::any_of(allOffers,
                             [this](const ShopDataRow* row) { return ActivateOfferIfMetRequirement(*row); }) ||
         std::ranges::any_of(allOffers, isValid);
}

bool SpecialOfferManager::ActivateOfferIfMetRequirement(const ShopDataRow& row, bool checkFromCode) {
  std::vector<std::string> requirements = row.Requirement;
  // The marker is taken from a copy; the other requirements still count.
  if (checkFromCode) std::erase(requirements, "CHECK_FROM_CODE");
  const int room = CurrentRoom();
  return Utilities::CheckRequirements(room, requirements) && ValidateOffer(row, true);
}

// One that never ran counts as valid, also while it has to wait for another's rest.
bool SpecialOfferManager::ValidateOffer(const ShopDataRow& row, bool activateIfValid) {
  SpecialOffer* offer = FindSaved(row);
  if (!offer) {
    constexpr double minutesAnHour = 60;
    // The wait uses this row's own cooldown: 1440 minutes make 24 hours, so another offer that
    // ended 20 hours ago still holds it back.
    if (activateIfValid && !IsAnyOfferActiveForButtonID({}) &&
        !IsAnyOfferJustEndedInHoursBefore(row.RestockCooldown / minutesAnHour))
      ActivateOffer(row);
    return true;
  }
  // A limit of 1 ends the offer for good after a purchase; with other limits boughtCount isn't
  // looked at here.
  if (row.PurchasedLimit == 1 && offer->boughtCount > 0) return false;
  if (!OfferPeriod::RunsOrRestarts(*offer, row)) return false;
  if (activateIfValid) Announce(row);
  return true;
}

void SpecialOfferManager::ActivateOffer(const ShopDataRow& row) {
  SavedOffers().push_back({.offerID = row.Id, .lastShown = Clock::UtcNow()});
  SaveManager::SaveGame();
  Announce(row);
}

void SpecialOfferManager::Announce(const ShopDataRow& row) { currentActiveOffer = &row; }

// --- Asking

bool SpecialOfferManager::ShouldShow() { return currentActiveOffer && IsAnyOfferActiveForButtonID({}); }

bool SpecialOfferManager::IsAnyOfferActiveForButtonID(std::string_view) {
  // The id plays no part. Asking can restart a rested offer but doesn't announce it.
  return std::ranges::any_of(allOffers,
                             [this](const ShopDataRow* row) { return FindSaved(*row) && ValidateOffer(*row, false); });
}

bool SpecialOfferManager::IsAnyOfferJustEndedInHoursBefore(double hours) const {
  return std::ranges::any_of(allOffers, [hours](const ShopDataRow* row) {
    const SpecialOffer* offer = FindSaved(*row);
    // A running offer has time left, so the negated value is below 0 and it counts too.
    return offer && -OfferPeriod::TimeLeft(*offer, *row) < hours * 3600;
  });
}

double SpecialOfferManager::GetOfferTimeLeft(const ShopDataRow& row) const {
  const SpecialOffer* offer = FindSaved(row);
  return offer ? OfferPeriod::TimeLeft(*offer, row) : 0;
}

// --- Buying

void SpecialOfferManager::BoughtOffer(const ShopDataRow& row) {
  // Purchases of other rows come here too. The comparison is by address, so it needs the table's
  // own row.
  if (std::ranges::find(allOffers, &row) == allOffers.end()) return;
  if (SpecialOffer* offer = FindSaved(row)) ++offer->boughtCount;
  SaveManager::SaveGame();
  WrapperClass::LogEvent("buy_starter_pack", {{"Id", row.Id}});
  if (currentActiveOffer == &row) currentActiveOffer = nullptr;
}
