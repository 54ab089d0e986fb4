/*
 * Keeps the gem balance in the player's record and reports what happens to it. A payment goes
 * through TrySubtract, which lets the base class do the sum; the base calls SetValue and then
 * OnChanged, where the change is logged. The reason for spending is logged last, once the payment
 * has succeeded.
 */
#include "economy/currencies/GemsManager.h"

#include "board/levels/LevelData.h"
#include "board/levels/LevelSpendingType.h"
#include "economy/shop/WShop.h"
#include "engine/Classes.h"
#include "engine/EnumNames.h"
#include "engine/Scenes.h"
#include "foundation/BalanceCheck.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"

template struct Registered<GemsManager>;

GemsManager& Gems() { return *Core::Instance()->gemsManager; }

double GemsManager::GetValue() const { return SaveManager::privateData().totalGems; }
void GemsManager::SetValue(double value) {
  // Cut to a whole number first, so that the check and the record get the same value.
  const int gems = static_cast<int>(value);
  BalanceCheck::Change(Type(), GetValue(), gems);
  SaveManager::privateData().totalGems = gems;
}

// Hides the base method of the same name, which isn't virtual: a payment made through a
// GlobalPanelBase pointer neither opens the shop nor logs a reason.
bool GemsManager::TrySubtract(int amount, GemSpending spending, bool useAnimation, std::string_view actionType) {
  if (!GlobalPanelBase::TrySubtract(amount, useAnimation, actionType)) {
    WShop::OpenAt(ShopCategories::GemsPack);
    return false;
  }
  WrapperClass::LogEvent("GemSpend " + std::string(EnumName(spending)));
  return true;
}

void GemsManager::OnChanged(int amount) {
  LevelData& levels = *LevelData::Instance();
  // Losses arrive negative and are noted as positive spending: -36 becomes 36. Gains are only
  // logged below.
  if (amount < 0) levels.AddLevelSpendingData(LevelSpendingType::Gem, -amount);

  // Indexed by DayOfWeek, so the order must stay with Sunday at 0.
  static constexpr const char* weekdays[] = {"Sunday",   "Monday", "Tuesday", "Wednesday",
                                             "Thursday", "Friday", "Saturday"};
  // Puts "-" in place of an empty text, so that the field still has a value in the log.
  const auto orNone = [](const std::string& text) { return text.empty() ? "-" : text; };
  const PlayerData& player = SaveManager::playerData();
  WrapperClass::LogEvent("Update Gems",
                         {{"Player ID", orNone(outside->userId())},
                          {"Player Name", orNone(player.publicData.playerName)},
                          {"Current Scene", Scenes::ActiveName()},
                          {"Current Room", std::to_string(player.publicData.currentRoom)},
                          {"Current Level", std::to_string(player.publicData.currentLevelPlayed)},
                          {"Current Challenge Level", std::to_string(player.privateData.currentChallengingLevel)},
                          {"Amount", std::to_string(amount)},
                          {"Game Mode", std::string(EnumName(levels.CurrentLevelType))},
                          {"Current Day", weekdays[outside->now().DayOfWeek()]}});
}
