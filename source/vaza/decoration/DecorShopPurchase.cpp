// What the shop does when the player takes a look.

#include <algorithm>

#include "backend/cloud/BackendManager.h"
#include "economy/currencies/GlobalPanelBase.h"
#include "events/seasonal/WSeasonLoop.h"
#include "foundation/DataTexts.h"
#include "foundation/SaveManager.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "shell/windows/WindowManager.h"
#include "vaza/decoration/DecorController.h"
#include "vaza/decoration/DecorData.h"
#include "vaza/decoration/DecorManager.h"
#include "vaza/decoration/DecorSelectionItemController.h"
#include "vaza/decoration/DecorShopManager.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/prestige/PrestigeManager.h"
#include "vaza/rooms/ClientRoomData.h"

namespace {

DecorSceneController& HomeOfShop() { return *DecorSceneController::Find(); }

}  // namespace

// A confirm runs first and then leaves at the second test, so only back clears observing. Confirm
// closes the strip itself once a piece is placed, and leaves it open otherwise.
void DecorShopManager::OnButtonClick(std::string_view name) {
  if (name == "confirm") Confirm();
  if (name != "back") return;
  HomeOfShop().observing = false;
  HideDecorSelection(true, true);
}

// An owned piece is put in place before lock, price or sale are looked at, so it can still be
// chosen when the room is no longer for sale. A missing row or a locked piece ends the call
// without a word to the player.
void DecorShopManager::Confirm() {
  const DecorDataRow* row = DecorData::Instance().Find(CurrentRoom(), selectedCategory, selectedVariant);
  if (!row) return;
  if (FurnitureRules().IsOwned(CurrentRoom(), selectedCategory, selectedVariant)) {
    FurnitureRules().Use(selectedCategory, selectedVariant);
    HomeOfShop().decorController->UpdateView();
    return HideDecorSelection(true, true);
  }
  if (!FurnitureRules().IsUnlocked(CurrentRoom(), selectedCategory, selectedVariant)) return;
  const int price = FurnitureRules().GetDecorPrice(*row);
  // The season may have ended while the player chose: that is told instead.
  if (!FurnitureRules().IsRoomForSale() || HomeOfShop().CurrencyGetValue() < price) return ShowThatCoinsLack();
  Buy(price);
}

// Nothing is tested here. Confirm has already made sure that the piece exists, is unlocked and not
// yet owned, and that the coins suffice.
void DecorShopManager::Buy(int price) {
  // The steps after HideDecorSelection use this copy and so do not depend on what the selection
  // holds by then. ReportPurchase reads the selection itself and therefore runs before the strip
  // closes.
  const int category = selectedCategory;
  const bool isSeasonal = ClientRoomData::Instance().isSeasonalRoom();
  // The piece, its place and its price are saved as one, so that none can be lost alone.
  const SaveManager::Together together;
  FurnitureRules().Build(category, selectedVariant);
  Currency().Subtract(price, true, isSeasonal ? "buy_seasonal_decor" : "buy_decor");
  FurnitureRules().Use(category, selectedVariant);
  ReportPurchase(price);
  HomeOfShop().decorController->UpdateView();
  HideDecorSelection(true, true);
  // Last, as closing the strip shows the piece anew.
  HomeOfShop().decorController->AnimateBoughtDecor(category);
  Dialogues().DialogueEvent("decor_bought");
  // Build has already added the piece, so a count of 1 means the first of its category in this
  // room. A second variant gives 2 and is not noted again.
  if (FurnitureRules().GetBoughtDecorCount(CurrentRoom(), category) == 1) NoteFirstPurchase(category);
  const PrivateData& record = SaveManager::privateData();
  BackendManager::UpdatePlayerData(
      {&record.totalCoins, &record.decorItemBought, &record.decorItemLevel, &record.decorBoughtOrder}, {}, true);
}

// The finished room is told in this order. A first piece of its kind also gives a point of prestige.
void DecorShopManager::NoteFirstPurchase(int category) {
  auto& orders = SaveManager::privateData().decorBoughtOrder;
  // Grows but never shrinks: with 2 orders and room 4 there are 5 afterwards. The reference below
  // is taken only now, as resizing may move the orders.
  orders.resize(std::max<std::size_t>(orders.size(), CurrentRoom() + 1));
  std::vector<int>& order = orders[CurrentRoom()];
  // A negative entry is a free place and is filled before anything is appended: category 5 turns
  // 2, -1, -1 into 2, 5, -1, and 2, 0 into 2, 0, 5.
  const auto free = std::find_if(order.begin(), order.end(), [](int entry) { return entry < 0; });
  if (free == order.end())
    order.push_back(category);
  else
    *free = category;
  SaveManager::SaveGame();
  HomeOfShop().StartRoutine(
      HomeOfShop().AnimateEarnedPrestige(category, {this, [this] { StartRoutine(OnCompleteBuyDecor()); }}));
}

// A tutorial goes first, then any open window, and only then the prestige. The window is waited
// for second because a dialogue may open one as it ends.
Routine<> DecorShopManager::OnCompleteBuyDecor() {
  Dialogues().CheckForAvailableTutorial(false);
  co_await While([] { return Dialogues().IsShowing(); });
  co_await While([] { return Windows().CurrentActiveWindow() != nullptr; });
  if (Prestige().CanClaimReward() && !SaveManager::privateData().isFreeDecorRoom)
    HomeOfShop().OnButtonClicked("prestige");
}

void DecorShopManager::ReportPurchase(int price) {
  const std::string room = std::to_string(CurrentRoom()), category = std::to_string(selectedCategory);
  if (ClientRoomData::Instance().isSeasonalRoom())
    return WrapperClass::LogEvent("Buy Seasonal Decor", {{"SeasonalRoom", room}, {"Category", category}});
  WrapperClass::LogEvent("Buy Decor", {{"Room", room}, {"Category", category}});
  const DecorDataRow* look = DecorData::Instance().Find(CurrentRoom(), selectedCategory, selectedVariant);
  const ClientRoomDataRow* place = ClientRoomData::Instance().Find(CurrentRoom());
  // Variants count from 0 here but from 1 in the report, and the price goes out as a loss:
  // category Sofa, variant 2, at 500 coins becomes sofa3 and -500. Without both rows nothing is
  // tracked.
  if (look && place)
    LoyaltyFunctions::TrackAction("ITEM_BOUGHT",
                                  {{"type", Utilities::ToLower(look->Category) + std::to_string(selectedVariant + 1)},
                                   {"coins", std::to_string(-price)},
                                   {"name", place->ReportName()}});
}

void DecorShopManager::ShowThatCoinsLack() {
  for (DecorSelectionItemController* item : decorSelectItemList) item->PlayInsufficientMoneyAnim();
  if (ClientRoomData::Instance().isSeasonalRoom()) return WSeasonLoop::Show();
  Windows().ShowWindow("Decor/WCoreLoop");
}
