/*
 * Leads the player through the treasure chests in table order, one active at a time. Activation
 * picks the chest and saves it, wins add gems to the saved amount, and a purchase pays out the
 * chest and dates it. That date is what marks a chest as bought, so the next activation passes on
 * to a later row. The active offer is held only in memory, while progress and dates are in the
 * player's record.
 */
#include "economy/offers/IAPChest.h"

#include <algorithm>
#include <cmath>

#include "economy/offers/TreasureChest.h"
#include "economy/shop/IAPManager.h"
#include "economy/shop/ShopData.h"
#include "engine/Clock.h"
#include "foundation/Outside.h"
#include "foundation/Requirements.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/windows/WindowManager.h"

const TreasureChestRow* TreasureChest::Find(std::string_view id) {
  const auto* found = std::ranges::find(Rows, id, &TreasureChestRow::Id);
  return found != std::end(Rows) ? found : nullptr;
}

namespace {

std::vector<TreasureChestOffer>& SavedChests() { return SaveManager::privateData().treasureChestOffer; }

TreasureChestOffer* FindChest(std::string_view id) {
  const auto found = std::ranges::find(SavedChests(), id, &TreasureChestOffer::offerID);
  return found != SavedChests().end() ? &*found : nullptr;
}

bool IsBought(const TreasureChestOffer& chest) { return !chest.purchaseDate.IsUnset(); }

bool WasOneBoughtToday() {
  constexpr double day = 24 * 60 * 60;
  return std::ranges::any_of(SavedChests(), [](const TreasureChestOffer& chest) {
    // The distance counts in both directions: a purchase dated three days ahead of the clock
    // doesn't hold back the next chest.
    return IsBought(chest) && std::abs(Clock::UtcNow() - chest.purchaseDate) < day;
  });
}

}  // namespace

void IAPChest::Init(IAPManager& purchases) {
  // Saved chests without a table row are dropped here.
  std::erase_if(SavedChests(), [](const TreasureChestOffer& chest) { return !TreasureChest::Find(chest.offerID); });
  purchases.GrantWith("treasure_chest", [](const ShopDataRow& row) { Instance().Give(row); });
}

bool IAPChest::ActivateAvailableOfferForButtonID() {
  const int room = CurrentRoom();
  for (const TreasureChestRow& chest : TreasureChest::Rows) {
    const TreasureChestOffer* saved = FindChest(chest.Id);
    // A chest already begun is passed over only once bought; its requirement is checked just
    // before it is first opened.
    if (saved ? IsBought(*saved) : !Utilities::CheckRequirements(room, chest.Requirement)) continue;
    if (!saved) {
      // The wait applies only to opening a new chest. One that is already saved and not bought is
      // still offered.
      if (WasOneBoughtToday()) return false;
      constexpr int giftForFirst = 30;  // gems: the first one isn't offered empty
      const bool isFirst = &chest == TreasureChest::Rows;
      SavedChests().push_back({.offerID = chest.Id, .itemCollected = isFirst ? giftForFirst : 0});
      SaveManager::SaveGame();
      ShouldPopupWindow = true;
    }
    currentActiveOffer = ShopData::Find(chest.Id);
    return true;
  }
  return false;
}

void IAPChest::Forget() {
  currentActiveOffer = nullptr;
  ShouldPopupWindow = ShouldShowTextAnim = false;
}

int IAPChest::CurrentOfferProgress() const {
  const TreasureChestOffer* saved = currentActiveOffer ? FindChest(currentActiveOffer->Id) : nullptr;
  return saved ? saved->itemCollected : -1;
}

int IAPChest::Target() const { return currentActiveOffer ? TreasureChest::Find(currentActiveOffer->Id)->Target : -1; }

void IAPChest::TriggerProgress(int gems) {
  if (!currentActiveOffer) return;
  // The active chest has been saved by ActivateAvailableOfferForButtonID, so it is found here. The
  // sum may go past the target.
  FindChest(currentActiveOffer->Id)->itemCollected += gems;
  SaveManager::SaveGame();
  ShouldShowTextAnim = true;
}

void IAPChest::FillWithWin() {
  // Stays at 0 when nothing was added. A chest just short of its target still gets the full
  // FILL_VALUE.
  gemsOfWin = HasActiveOffer() && !IsFull() ? FILL_VALUE : 0;
  if (gemsOfWin) TriggerProgress(gemsOfWin);
}

// --- The bought chest

void IAPChest::ShowChestOpen() { Windows().ShowWindow("Decor/WIAPChestOpen"); }

void IAPChest::Give(const ShopDataRow& row) {
  // The whole Target is paid out, however much was collected: a chest opened half full gives as
  // much as a full one.
  const std::string gems = std::to_string(TreasureChest::Find(row.Id)->Target) + " gem";
  Utilities::AddRegular(Utilities::ParseRegular(gems), true, {}, {.actionType = "payment", .price = row.Price});
  BoughtOffer(row);
}

void IAPChest::BoughtOffer(const ShopDataRow& row) {
  // A purchase can arrive for a chest that was never saved; it gets an entry so that it can be
  // dated. The search is repeated below because adding an entry can move the others.
  if (!FindChest(row.Id)) SavedChests().push_back({.offerID = row.Id});
  FindChest(row.Id)->purchaseDate = outside->now();
  SaveManager::SaveGame();
  WrapperClass::LogEvent("Buy IAP Chest");
  currentActiveOffer = nullptr;
}
