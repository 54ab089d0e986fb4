// The windows that sell things.

#include "economy/boosters/WBuyBoosters.h"
#include "pilot/Sample.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"

static const Sample buyBooster("buy booster", [] {
  Core::Instance()->windowManager->ShowWindow("Decor/WBuyBoosters", BuyBoosterData{*BoosterData::Find("saw")});
});
