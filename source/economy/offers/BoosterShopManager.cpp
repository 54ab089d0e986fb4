/*
 * Keeps the saved set of offers in order and moves the shop's panel in and out beside a window.
 * The record holds three ids, a flag for each slot that can still be bought, and the time of the
 * next reset. Init must come before offers are read, because Offer looks up the saved ids without
 * a check; it draws a new set if the saved one is stale or broken, then swaps out coupons of an
 * ended season. TweenInBoosterShop does this itself before it shows anything.
 */
#include "economy/offers/BoosterShopManager.h"

#include <algorithm>
#include <cmath>

#include "board/BoosterData.h"
#include "economy/offers/BoosterShopController.h"
#include "economy/offers/BoosterShopData.h"
#include "engine/Classes.h"
#include "engine/Random.h"
#include "engine/SceneObject.h"
#include "engine/Templates.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/Days.h"
#include "foundation/Outside.h"
#include "foundation/Requirements.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"

template struct Registered<BoosterShopManager>;

BoosterShopManager& BoosterShop() { return *Core::Instance()->boosterShopManager; }

namespace {

BoosterShopProgress& SavedShop() { return SaveManager::privateData().boosterShopProgress; }

// One by chance. Neither it nor the other size of its pack can be drawn again.
const BoosterShopDataRow& Draw(std::vector<const BoosterShopDataRow*>& candidates) {
  // The list must not be empty. Once "hammer_3" is drawn, all rows of pair 1 leave it, so
  // "hammer_9" can't follow.
  const BoosterShopDataRow& drawn = *Random::Choice(candidates);
  std::erase_if(candidates, [&](const BoosterShopDataRow* other) { return other->Pair == drawn.Pair; });
  return drawn;
}

// Of two rows with one id only the first can be sold.
std::vector<const BoosterShopDataRow*> Candidates(bool areSeasonal) {
  std::vector<const BoosterShopDataRow*> rows;
  for (const BoosterShopDataRow& row : BoosterShopData::Rows())
    if (row.isSeasonal == areSeasonal && BoosterShopData::Find(row.Id) == &row) rows.push_back(&row);
  return rows;
}

constexpr double hours = 12;  // from one reset to the next

// The clock was ahead when it was set.
bool IsTooFar(DateTime reset) { return reset > outside->now().AddHours(hours); }

// Twelve hours after the last time, whenever that was looked at; the end of a season comes first.
DateTime NextReset(DateTime last) {
  const DateTime now = outside->now();
  DateTime next = last.IsUnset() || IsTooFar(last) ? now.AddHours(hours) : last;
  // Whole periods are added, so resets keep their hours of the day. If one was due at 8:00 and it
  // is now 21:00, 13 hours have passed; 13 / 12 rounds down to 1, and 12 * (1 + 1) hours lead to
  // 8:00 the next day. A reset due right now moves on by 12.
  if (next <= now) next = next.AddHours(hours * (1 + std::floor((now - next) / (hours * 3600))));
  return Season().isActive() ? std::min(next, Season().seasonalData->endDate) : next;
}

}  // namespace

// --- The offers

const BoosterShopDataRow& BoosterShopManager::Offer(int slot) const {
  return *BoosterShopData::Find(SavedShop().IdList.at(slot));
}
bool BoosterShopManager::CanBuy(int slot) const { return SavedShop().canBuy.at(slot); }
double BoosterShopManager::TimeLeft() const { return SavedShop().resetDate - outside->now(); }

void BoosterShopManager::BoughtOffer(int slot) {
  SavedShop().canBuy.at(slot) = false;
  SaveManager::SaveGame();
}

// Covers a record that was never filled or no longer fits the table, besides one whose time is up.
// With all these ruled out, Offer and CanBuy can be used for slots 0 to 2.
bool BoosterShopManager::NeedsNewOffers() const {
  return TimeLeft() <= 0 || IsTooFar(SavedShop().resetDate) || SavedShop().IdList.size() != OFFER_COUNT ||
         SavedShop().canBuy.size() != OFFER_COUNT ||
         !std::ranges::all_of(SavedShop().IdList, [](const std::string& id) { return BoosterShopData::Find(id); });
}

void BoosterShopManager::UpdateBoosterShopOfferData() {
  constexpr int mostSeasonal = 2;
  const int seasonal = Season().isActive() ? Random::Range(1, mostSeasonal + 1) : 0;
  // The new record is complete before it replaces the old one, so the old reset date can still be
  // read here. IdList is left out and therefore starts empty for the loop below.
  SavedShop() = {.canBuy = std::vector<bool>(OFFER_COUNT, true), .resetDate = NextReset(SavedShop().resetDate)};
  std::vector<const BoosterShopDataRow*> coupons = Candidates(true), boosters = Candidates(false);
  // Coupons take the first slots: with seasonal at 2, slots 0 and 1 draw coupons and slot 2 a
  // booster. As there are at most two, boosters keep at least one slot.
  for (int slot = 0; slot < OFFER_COUNT; ++slot)
    SavedShop().IdList.push_back(Draw(slot < seasonal ? coupons : boosters).Id);
  SaveManager::SaveGame();
}

// Coupons of a season that has ended meanwhile give way to boosters.
void BoosterShopManager::ReplaceEndedSeason() {
  if (Season().isActive()) return;
  for (int slot = 0; slot < OFFER_COUNT; ++slot) {
    if (!Offer(slot).isSeasonal) continue;
    std::vector<const BoosterShopDataRow*> boosters = Candidates(false);
    // The pairs in all slots are excluded, including a replacement made earlier in this loop. The
    // slot's canBuy flag stays, so a coupon already bought gives way to a booster that counts as
    // bought.
    for (int other = 0; other < OFFER_COUNT; ++other)
      std::erase_if(boosters, [&](const BoosterShopDataRow* row) { return row->Pair == Offer(other).Pair; });
    SavedShop().IdList[slot] = Draw(boosters).Id;
  }
}

// --- The panel

bool BoosterShopManager::EnoughLevel() const {
  return Utilities::CheckRequirements(CurrentRoom(), BoosterData::Rows().back().Requirements);
}

bool BoosterShopManager::ShouldShow() const {
  const int day = outside->now().DayOfWeek();
  return EnoughLevel() && boosterShopController && (day == Friday || day == Saturday || day == Sunday);
}

// Can be called again at any time: the offers are checked anew, but the panel is made only once.
void BoosterShopManager::Init() {
  if (!EnoughLevel()) return;
  if (NeedsNewOffers()) UpdateBoosterShopOfferData();
  ReplaceEndedSeason();
  if (boosterShopController) return;
  boosterShopController =
      Templates::Make("Shop/BoosterShop", Core::Instance()->overlayCanvas)->Get<BoosterShopController>();
}

void BoosterShopManager::TweenInBoosterShop(SceneObject* newParent, int index, Callback<> onComplete) {
  // Comes before ShouldShow, which is false without a panel. If the shop stays hidden, onComplete
  // isn't called, so a caller must not depend on it.
  Init();
  if (!ShouldShow()) return;
  boosterShopController->object->SetParent(newParent, SceneObject::Keeping::Local);
  boosterShopController->object->SetSiblingIndex(index);
  boosterShopController->TweenIn(std::move(onComplete));
}

void BoosterShopManager::TweenOutBoosterShop(Callback<> onComplete) {
  if (!boosterShopController) return;
  boosterShopController->TweenOut({this, [this, onComplete] {
                                     // Only after the slide does the panel go back to the overlay,
                                     // where it no longer belongs to the window. Without a panel,
                                     // onComplete isn't called here either.
                                     boosterShopController->object->SetParent(Core::Instance()->overlayCanvas,
                                                                              SceneObject::Keeping::Local);
                                     onComplete();
                                   }});
}
