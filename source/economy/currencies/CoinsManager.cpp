#include "economy/currencies/CoinsManager.h"

#include "engine/Classes.h"
#include "foundation/SaveManager.h"
#include "shell/AudioManager.h"

static const Registered<CoinsManager> registered;

double CoinsManager::GetValue() const { return SaveManager::playerData().privateData.totalCoins; }
void CoinsManager::SetValue(double value) { SaveManager::playerData().privateData.totalCoins = value; }
CloudValues CoinsManager::CloudCopy() const { return {&SaveManager::playerData().privateData.totalCoins}; }

void CoinsManager::OnChanged(int amount) {
  if (amount < 0) AudioManager::PlayEffect("money_spent_2");
}
