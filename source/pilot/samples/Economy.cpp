// What comes and goes, and the windows that sell things.

#include "economy/boosters/WBuyBoosters.h"
#include "economy/currencies/CoinsManager.h"
#include "economy/lives/LifeManager.h"
#include "economy/offers/IAPChest.h"
#include "economy/shop/ShopData.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "pilot/Sample.h"
#include "shell/windows/WindowManager.h"

// Goes through the manager's Add, as the next one does through Subtract, and doesn't write into
// the player's data directly.
static const Sample earnCoins("earn coins", [] { Coins().Add(500, true, {-3, -2}); });
static const Sample spendCoins("spend coins", [] { Coins().Subtract(120, true); });
static const Sample noCoins("no coins", [] { CoinsManager::ShowNotEnoughInfo(true); });
static const Sample loseLives("lose lives", [] { LifeManager::Instance().ReducesLives(4); });

// The row that was found is dereferenced at once, so the name has to be one that the booster data
// knows.
static const Sample buyBooster("buy booster", [] {
  Windows().ShowWindow("Decor/WBuyBoosters", BuyBoosterData{*BoosterData::Find("saw")});
});
// What comes up day after day stays away.
static const Sample noGifts("no gifts this week", [] {
  // Both dates move six days ahead of the game's clock: on the 10th they become the 16th. They are
  // saved right away, so that they also hold after a restart with the same data.
  PrivateData& player = SaveManager::privateData();
  player.lastDailyBonusShowed = player.lastLoginBonusIncrease = outside->now().AddDays(6);
  SaveManager::SaveGame();
});

// --- Offers, as soon as the home is there

static void Show(const char* window, const char* row) { Windows().ShowWindow(window, ShopData::Find(row)); }
static const Sample specialOffer("special offer", [] { Show("Decor/WOfferIAP", "starter_pack"); });
static const Sample fillChest("fill chest", [] { IAPChest::Instance().TriggerProgress(60); });
static const Sample cashbackOffer("cashback offer", [] { Show("Decor/WCashbackOffer", "m_gems_off1_2"); });
// The end date is written before the window is opened, so a window that reads it while opening
// finds a deal with twelve hours left: opened at 10:00, it ends at 22:00.
static const Sample luckyDeal1("lucky deal 1", [] {
  SaveManager::privateData().luckyDeal1EndDate = outside->now().AddHours(12);
  Show("Decor/WLuckyDeal1", "100_level_bundle");
});
// This deal has an end date of its own; that of the first deal stays as it is.
static const Sample luckyDeal2("lucky deal 2", [] {
  SaveManager::privateData().luckyDeal2EndDate = outside->now().AddHours(12);
  Show("Decor/WLuckyDeal2", "decor_room_bundle");
});
