#include "economy/currencies/CoinsManager.h"

#include "engine/Classes.h"
#include "foundation/BalanceCheck.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/AudioManager.h"
#include "shell/Core.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"

template struct Registered<CoinsManager>;

double CoinsManager::GetValue() const { return SaveManager::playerData().privateData.totalCoins; }
void CoinsManager::SetValue(double value) {
  BalanceCheck::Change(Type(), GetValue(), value);
  SaveManager::playerData().privateData.totalCoins = value;
}

void CoinsManager::ShowNotEnoughInfo(bool noGems) {
  Core::Instance()->windowManager->ShowInfo(
      {.title = outside->translate("not_enough_coins", "Not enough coins"),
       .message = noGems ? outside->translate("enable_coins_info", "Win levels for coins, or look in the shop.")
                         : outside->translate("not_enough_coin_info", "Win levels for coins.")});
}

void CoinsManager::OnChanged(int amount) {
  if (amount < 0) AudioManager::PlayEffect("money_spent_2");
}
