#include "economy/currencies/SeasonalCurrencyManager.h"

#include "engine/Classes.h"
#include "foundation/SaveManager.h"

template struct Registered<SeasonalCurrencyManager>;

double SeasonalCurrencyManager::GetValue() const { return SaveManager::playerData().privateData.totalSeasonalCurrency; }
void SeasonalCurrencyManager::SetValue(double value) {
  SaveManager::playerData().privateData.totalSeasonalCurrency = static_cast<int>(value);
}
