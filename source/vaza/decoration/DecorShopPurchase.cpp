// What the shop does when the player takes a look.

#include <algorithm>

#include "backend/cloud/BackendManager.h"
#include "economy/currencies/GlobalPanelBase.h"
#include "foundation/DataTexts.h"
#include "foundation/SaveManager.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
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

DecorSceneController& Home() { return *DecorSceneController::Find(); }
const DecorManager& Rules() { return *Core::Instance()->decorManager; }
PlayerData& Player() { return SaveManager::playerData(); }
int CurrentRoom() { return Player().publicData.currentRoom; }

}  // namespace

void DecorShopManager::OnButtonClick(std::string_view name) {
  if (name == "confirm") Confirm();
  if (name != "back") return;
  Home().observing = false;
  HideDecorSelection(true, true);
}

void DecorShopManager::Confirm() {
  const DecorDataRow* row = DecorData::Instance().Find(CurrentRoom(), selectedCategory, selectedVariant);
  if (!row) return;
  if (Rules().IsOwned(CurrentRoom(), selectedCategory, selectedVariant)) {
    if (Rules().GetVariantInUse(selectedCategory) == selectedVariant) return;
    Rules().Use(selectedCategory, selectedVariant);
    Home().decorController->UpdateView();
    return HideDecorSelection(true, true);
  }
  if (!Rules().IsUnlocked(CurrentRoom(), selectedCategory, selectedVariant)) return;
  const int price = Rules().GetDecorPrice(*row);
  if (Home().CurrencyGetValue() < price) return ShowThatCoinsLack();
  Buy(price);
}

void DecorShopManager::Buy(int price) {
  const int category = selectedCategory;
  const bool isSeasonal = ClientRoomData::Instance().isSeasonalRoom();
  // The piece, its place and its price are saved as one, so that none can be lost alone.
  const SaveManager::Together together;
  Rules().Build(category, selectedVariant);
  Currency().Subtract(price, true, isSeasonal ? "buy_seasonal_decor" : "buy_decor");
  Rules().Use(category, selectedVariant);
  ReportPurchase(price);
  Home().decorController->UpdateView();
  HideDecorSelection(true, true);
  // Last, as closing the strip shows the piece anew.
  Home().decorController->AnimateBoughtDecor(category);
  Core::Instance()->dialogueManager->DialogueEvent("decor_bought");
  if (Rules().GetBoughtDecorCount(CurrentRoom(), category) == 1) NoteFirstPurchase(category);
  const PrivateData& record = Player().privateData;
  BackendManager::UpdatePlayerData(
      {&record.totalCoins, &record.decorItemBought, &record.decorItemLevel, &record.decorBoughtOrder}, {}, true);
}

// The finished room is told in this order. A first piece of its kind also gives a point of prestige.
void DecorShopManager::NoteFirstPurchase(int category) {
  auto& orders = Player().privateData.decorBoughtOrder;
  orders.resize(std::max<std::size_t>(orders.size(), CurrentRoom() + 1));
  std::vector<int>& order = orders[CurrentRoom()];
  const auto free = std::find_if(order.begin(), order.end(), [](int entry) { return entry < 0; });
  if (free == order.end())
    order.push_back(category);
  else
    *free = category;
  SaveManager::SaveGame();
  Home().StartRoutine(Home().AnimateEarnedPrestige(category, {this, [this] { StartRoutine(OnCompleteBuyDecor()); }}));
}

Routine<> DecorShopManager::OnCompleteBuyDecor() {
  Core& core = *Core::Instance();
  core.dialogueManager->CheckForAvailableTutorial(false);
  co_await While([&core] { return core.dialogueManager->IsShowing(); });
  co_await While([&core] { return core.windowManager->CurrentActiveWindow() != nullptr; });
  if (core.prestigeManager->CanClaimReward() && !Player().privateData.isFreeDecorRoom)
    Home().OnButtonClicked("prestige");
}

void DecorShopManager::ReportPurchase(int price) {
  const std::string room = std::to_string(CurrentRoom()), category = std::to_string(selectedCategory);
  if (ClientRoomData::Instance().isSeasonalRoom())
    return WrapperClass::LogEvent("Buy Seasonal Decor", {{"SeasonalRoom", room}, {"Category", category}});
  WrapperClass::LogEvent("Buy Decor", {{"Room", room}, {"Category", category}});
  const DecorDataRow* look = DecorData::Instance().Find(CurrentRoom(), selectedCategory, selectedVariant);
  const ClientRoomDataRow* place = ClientRoomData::Instance().Find(CurrentRoom());
  if (look && place)
    LoyaltyFunctions::TrackAction("ITEM_BOUGHT",
                                  {{"type", Utilities::ToLower(look->Category) + std::to_string(selectedVariant + 1)},
                                   {"coins", std::to_string(-price)},
                                   {"name", place->ReportName()}});
}

void DecorShopManager::ShowThatCoinsLack() {
  for (DecorSelectionItemController* item : decorSelectItemList) item->PlayInsufficientMoneyAnim();
  const bool isSeasonal = ClientRoomData::Instance().isSeasonalRoom();
  Core::Instance()->windowManager->ShowWindow(isSeasonal ? "Decor/WSeasonLoop" : "Decor/WCoreLoop");
}
