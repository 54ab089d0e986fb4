/*
 * Gives the player what a developer picks by name. One table holds the name, the usual amount and
 * the function for every item; Names and UsualAmount fill the panel from it, and Add finds the
 * entry, checks the typed number and calls the function. An item without a function takes the text
 * as it is. A new item needs just a new entry.
 */
#include "developer/DeveloperItems.h"

#include <algorithm>
#include <array>
#include <cstdint>

#include "developer/DeveloperClock.h"
#include "economy/currencies/CoinsManager.h"
#include "economy/currencies/GemsManager.h"
#include "economy/currencies/SeasonalCurrencyManager.h"
#include "engine/Fields.h"
#include "engine/Log.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusData.h"
#include "foundation/EventBusType.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/LevelStar.h"

namespace {

template <auto manager>
void AddCurrency(int amount) {
  (*Core::Instance().*manager)->Add(amount, true);
}

// Holders of a monthly pass get three times as many, as from a purchase.
void AddPoints(int amount) {
  const int factor = Core::Instance()->IsPremiumUser() ? 3 : 1;
  // With a factor of 3, an amount of 50 is sent as 150.
  EventBus::Instance().TriggerEvent(EventBusType::ADD_CURRENCY_POINTS,
                                    EventBusData::PointsManagerAddData{amount * factor, true});
}

void AddStars(int amount) {
  LevelStar::Instance().IncreaseCounter(amount);
  // The counter has grown already; the star is shown flying in only where the home scene is there.
  if (DecorSceneController* home = DecorSceneController::Find()) home->StartRoutine(home->ShowEarnedStar());
}

template <int minutes>
void PutClockForward(int amount) {
  // Widened before it is multiplied: 60 times the greatest amount, 100,000,000, is 6,000,000,000
  // and wouldn't fit an int of 32 bits.
  DeveloperClock::PutForward(std::int64_t{minutes} * amount);
}

// Without limit for so many minutes.
template <const char* reward>
void AddEndless(int minutes) {
  // Builds the text of a reward, such as "30 infinite_bomb", and lets the usual parser read it.
  // The parser must find at least one reward, as the first is taken unasked.
  const std::string text = std::to_string(minutes) + " " + reward;
  Utilities::AddRegular(Utilities::ParseRegular(text).front(), true);
  SaveManager::SaveGame();
}
// Named arrays, because a string literal can't be a template argument for a pointer.
constexpr char endlessBomb[] = "infinite_bomb", endlessBattery[] = "infinite_battery",
               endlessDrill[] = "infinite_drill";

// Where add is null, the typed text isn't an amount and is stored itself.
struct Item {
  std::string_view name;
  std::string_view usualAmount;
  void (*add)(int amount);
};

// The order here is the order in the dropdown, and the first entry is chosen at the start.
constexpr std::array items{
    Item{"Money", "1000", &AddCurrency<&Core::coinsManager>},
    Item{"gem", "", &AddCurrency<&Core::gemsManager>},
    Item{"Coupon", "", &AddCurrency<&Core::seasonalCurrencyManager>},
    Item{"points", "", &AddPoints},
    Item{"Star", "100", &AddStars},
    Item{"minute", "", &PutClockForward<1>},
    Item{"hour", "", &PutClockForward<60>},
    Item{"inf_bomb", "", &AddEndless<endlessBomb>},
    Item{"inf_battery", "", &AddEndless<endlessBattery>},
    Item{"inf_drill", "", &AddEndless<endlessDrill>},
    Item{"iap", "", nullptr},  // its text is an id
};

// So great that nothing adds up beyond what can be counted.
constexpr std::int64_t mostAtOnce = 100'000'000;

}  // namespace

std::vector<std::string> DeveloperItems::Names() {
  std::vector<std::string> names;
  for (const Item& item : items) names.emplace_back(item.name);
  return names;
}

// For an unknown name the result is an empty view.
std::string_view DeveloperItems::UsualAmount(std::string_view name) {
  const auto item = std::ranges::find(items, name, &Item::name);
  return item == items.end() ? std::string_view() : item->usualAmount;
}

void DeveloperItems::Add(std::string_view name, std::string_view typed) {
  const auto item = std::ranges::find(items, name, &Item::name);
  if (item == items.end()) return;
  // Has to come before the number is read, since an id needn't be one.
  if (!item->add) return void(SaveManager::privateData().purchasedIAPs.push_back({std::string(typed), outside->now()}));
  std::int64_t amount = 0;
  // Negative amounts pass too, as the size alone is limited. The limit also makes the cast to int
  // below lossless, and three times as many points still fit.
  if (!types::ReadNumber(typed, amount) || std::abs(amount) > mostAtOnce)
    return Log::Warning("[DebugPanel] No amount to add: \"" + std::string(typed) + "\"");
  item->add(static_cast<int>(amount));
}
