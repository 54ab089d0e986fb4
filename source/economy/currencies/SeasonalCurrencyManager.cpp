/*
 * Reads and writes the seasonal balance in the player's private save data; fractions are cut off,
 * so 7.9 is stored as 7.
 */
#include "economy/currencies/SeasonalCurrencyManager.h"

#include "engine/Classes.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"

template struct Registered<SeasonalCurrencyManager>;

SeasonalCurrencyManager& Coupons() { return *Core::Instance()->seasonalCurrencyManager; }

double SeasonalCurrencyManager::GetValue() const { return SaveManager::privateData().totalSeasonalCurrency; }
void SeasonalCurrencyManager::SetValue(double value) {
  SaveManager::privateData().totalSeasonalCurrency = static_cast<int>(value);
}
