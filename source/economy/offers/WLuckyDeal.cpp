/*
 * Decides at home whether the level bundle or the room bundle is due, starts its period in the
 * player's record, and opens a window that counts that period down. The end date is stored before
 * the window opens, because the countdown reads it from there. The window sells nothing itself:
 * its button closes it and leads to the special offers of the shop.
 */
#include "economy/offers/WLuckyDeal.h"

#include <algorithm>
#include <any>

#include "board/levels/LevelData.h"
#include "economy/shop/ShopData.h"
#include "economy/shop/ShopDataRow.h"
#include "economy/shop/ShopRules.h"
#include "economy/shop/WShop.h"
#include "engine/Classes.h"
#include "foundation/Outside.h"
#include "foundation/Periods.h"
#include "foundation/SaveManager.h"
#include "freedecor/FreeDecorData.h"
#include "services/WrapperClass.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/HomePopUp.h"

template struct Registered<WLuckyDeal>;

void WLuckyDeal::InitWithData(const std::any& data) {
  // The cast throws unless the data holds exactly a const ShopDataRow*, so whoever opens this
  // window must pass that pointer type.
  const ShopDataRow& row = *std::any_cast<const ShopDataRow*>(data);
  const bool isForLevels = row.Has("100_level");
  WrapperClass::LogEvent(isForLevels ? "Show 100 Levels Bundle" : "Show Decor Room Bundle");
  ShowOffer(row);
  SetText(*itemNameText, outside->translate("hot_deals", "Hot Deals"));
  CloseAfter(outside->translate("offer_ends_in", "Offer Ends In"), [isForLevels] {
    const PrivateData& player = SaveManager::privateData();
    return (isForLevels ? player.luckyDeal1EndDate : player.luckyDeal2EndDate) - outside->now();
  });
}

void WLuckyDeal::OnButtonClick(std::string_view name) {
  if (name != "show") return;
  Windows().CloseActiveWindow(true, [] { WShop::OpenAt(ShopCategories::Special); });
}

// --- At home. The deal's time has begun when its window opens, which counts it down.

namespace {

// Every hundredth level brings one.
void ShowForLevels() {
  const bool isChallenge = LevelData::Instance()->HasPassedNormalLeveling();
  const int level =
      isChallenge ? SaveManager::privateData().currentChallengingLevel : SaveManager::publicData().currentLevelPlayed;
  // Normal and challenge levels are counted apart, so each keeps its own last level. At level 200
  // with 100 stored the deal passes; once 200 is stored, the same level brings no second one.
  int& last = isChallenge ? SaveManager::privateData().challengeLevelLuckyDeal1LastShow
                          : SaveManager::privateData().normalLevelLuckyDeal1LastShow;
  const ShopDataRow* deal = ShopData::Find("100_level_bundle");
  if (!deal || !ShopRules::IsLeft(*deal) || level <= 0 || level % 100 != 0 || last >= level ||
      outside->now() <= SaveManager::privateData().luckyDeal1EndDate)
    return;
  constexpr double challengeMinutes = 12 * 60;
  Periods::Prolong(&PrivateData::luckyDeal1EndDate, isChallenge ? challengeMinutes : deal->Duration);
  last = level;
  SaveManager::SaveGame();
  HomePopUp::Open("Decor/WLuckyDeal1", deal);
}
const HomePopUp forLevels("lucky deal", &ShowForLevels);

// For whoever finished a room. It waits while its furniture can't be given.
void ShowForRoom() {
  const auto& rows = ShopData::Rows();
  const auto deal = std::ranges::find_if(rows, [](auto& row) { return row.Has("decor_room_bundle"); });
  // This is a reference, so clearing it below changes the controller's own flag. That happens only
  // after the last check, so a deal that can't be shown yet keeps its turn.
  bool& isDue = *DecorSceneController::CAN_SHOW_WLUCKYDEAL2;
  if (!isDue || outside->now() <= SaveManager::privateData().luckyDeal2EndDate || deal == rows.end()) return;
  if (!ShopRules::IsLeft(*deal) || !FreeDecorData::CanGiveAll(deal->Items)) return;
  isDue = false;
  Periods::Prolong(&PrivateData::luckyDeal2EndDate, deal->Duration);
  SaveManager::SaveGame();
  HomePopUp::Open("Decor/WLuckyDeal2", &*deal);
}
const HomePopUp forRoom("room deal", &ShowForRoom);

}  // namespace
