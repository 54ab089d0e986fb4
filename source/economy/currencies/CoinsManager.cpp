/*
 * Keeps the coin balance in the player's record, and adds a sound for spending and a message for
 * lacking coins. The base class does the arithmetic and calls SetValue and then OnChanged.
 */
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

CoinsManager& Coins() { return *Core::Instance()->coinsManager; }

double CoinsManager::GetValue() const { return SaveManager::privateData().totalCoins; }
void CoinsManager::SetValue(double value) {
  // Must come before the balance is stored, as GetValue still has to give the old one.
  BalanceCheck::Change(Type(), GetValue(), value);
  SaveManager::privateData().totalCoins = value;
}

void CoinsManager::ShowNotEnoughInfo(bool noGems) {
  Windows().ShowInfo(
      {.title = outside->translate("not_enough_coins", "Not enough coins"),
       .message = noGems
                      ? outside->translate("enable_coins_info", "Win levels for coins, or look for some in the shop.")
                      : outside->translate("not_enough_coin_info", "The garden pays for each level that you win.")});
}

void CoinsManager::OnChanged(int amount) {
  // The amount arrives cut to whole coins, so spending 0.5 comes as 0 and stays silent.
  if (amount < 0) AudioManager::PlayEffect("money_spent_2");
}
