/*
 * Maps a currency's type to its manager, pictures and sound through one constant table. Callers
 * get a row from Of and pass the core to its `manager` function.
 */
#include "economy/currencies/Currency.h"

#include <algorithm>
#include <iterator>

#include "economy/currencies/CoinsManager.h"
#include "economy/currencies/GemsManager.h"
#include "economy/currencies/PointsManager.h"
#include "economy/currencies/SeasonalCurrencyManager.h"
#include "shell/Core.h"
#include "vaza/prestige/PrestigeManager.h"

namespace {

// Turns a member of Core into a plain function, so that managers of different classes fit one
// column. The member is read at each call, not when the table is made.
template <auto manager>
GlobalPanelBase* ManagerIn(const Core& core) {
  return core.*manager;
}

// Fields left out take the defaults of the struct: prestige has neither a counter nor a sound.
constexpr Currency currencies[]{
    {GlobalPanelType::Money, &ManagerIn<&Core::coinsManager>, "money", "AllScene/Coins Panel", "coin_found_1"},
    {GlobalPanelType::Gem, &ManagerIn<&Core::gemsManager>, "gem", "AllScene/Gems Panel", "coin_found_1"},
    {GlobalPanelType::SeasonalCurrency, &ManagerIn<&Core::seasonalCurrencyManager>, "seasonal_coupon",
     "AllScene/Seasonal Currency Panel"},
    {GlobalPanelType::Point, &ManagerIn<&Core::pointsManager>, "point", "AllScene/Points Panel"},
    {GlobalPanelType::Prestige, &ManagerIn<&Core::prestigeManager>, "prestige"},
};
// Its function gives null, so callers can call `manager` for any type and need to check only the
// result.
constexpr Currency unknown{{}, [](const Core&) -> GlobalPanelBase* { return nullptr; }, ""};

}  // namespace

const Currency& Currency::Of(GlobalPanelType type) {
  const Currency* found = std::ranges::find(currencies, type, &Currency::type);
  return found != std::end(currencies) ? *found : unknown;
}
