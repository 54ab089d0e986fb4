// What comes and goes, and the windows that sell things.

#include "economy/boosters/WBuyBoosters.h"
#include "economy/currencies/CoinsManager.h"
#include "economy/lives/LifeManager.h"
#include "pilot/Sample.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"

static const Sample earnCoins("earn coins", [] { Core::Instance()->coinsManager->Add(500, true, {-3, -2}); });
static const Sample spendCoins("spend coins", [] { Core::Instance()->coinsManager->Subtract(120, true); });
static const Sample loseLives("lose lives", [] { LifeManager::Instance().ReducesLives(4); });

static const Sample buyBooster("buy booster", [] {
  Core::Instance()->windowManager->ShowWindow("Decor/WBuyBoosters", BuyBoosterData{*BoosterData::Find("saw")});
});
