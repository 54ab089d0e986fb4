/*
 * Changes the counts of owned boosters in the player's record and reports where each change came
 * from. Gains and losses both pass through the local Change, which saves, refreshes the counters
 * and hands back a report holding the count from before. The public methods then fill in the
 * amount and the level and send it. The constructor hooks the same methods into Stock, so rewards
 * and prices take this path too.
 */
#include "economy/boosters/AmuletsManager.h"

#include "board/AmuletID.h"
#include "board/BoosterData.h"
#include "economy/boosters/ItemCounter.h"
#include "engine/EnumNames.h"
#include "events/leveloftheday/LevelOfTheDay.h"
#include "foundation/BalanceReport.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "foundation/Stock.h"
#include "foundation/Utilities.h"
#include "shell/Core.h"

AmuletsManager& Amulets() { return *Core::Instance()->amuletsManager; }

namespace {

// A reference into the record itself, so writing through it changes what the next save stores.
// Lookups use at(), which throws for an id outside the list.
std::vector<int>& Owned() { return SaveManager::privateData().currentAmulet; }

int NormalLevel() { return SaveManager::publicData().currentLevelPlayed; }
int WeekendLevel() {
  const auto& weekend = SaveManager::privateData().weeklyEventProgress;
  return weekend ? weekend->currentLevel : 0;
}

// The player's level in the kind of levels that a text for reports names: "trade_LevelOfTheDay".
int LevelOf(std::string_view text, int otherwise) {
  // Matches a part of the text, and the first match wins. "trade_LevelOfTheDay" passes the first
  // three tests and gives the level of that mode; an empty text gives `otherwise`.
  const auto names = [=](std::string_view kind) { return text.find(kind) != text.npos; };
  if (names("Normal")) return NormalLevel();
  if (names("WeeklyEvent")) return WeekendLevel();
  if (names("challenge_level")) return SaveManager::privateData().currentChallengingLevel;
  if (names("LevelOfTheDay")) return LevelOfTheDay::Instance().currentLevelElement;
  return otherwise;
}

// Changes the count and tells how it was before.
BalanceReport Change(int id, int by) {
  int& owned = Owned().at(id);
  // Has to be built before the next line, since `owned` refers to the live count and `before` must
  // hold the old one.
  BalanceReport report{.currency = std::string(EnumName(AmuletID(id))), .before = static_cast<double>(owned)};
  owned = Utilities::Sum(owned, by);
  SaveManager::SaveGame();
  // Comes after the count is stored, so listeners that read it again see the new number.
  ItemCounter::RefreshAll();
  return report;
}

// In the player's language, with the table's own text to fall back on.
std::string Translate(int id, std::string_view kind, std::string BoosterDataRow::* fallback) {
  const BoosterDataRow& row = BoosterData::Rows().at(id);
  // The key is made from the row's name: "Hammer" with "_desc" asks for "booster_hammer_desc".
  // Renaming a row therefore also changes the keys of its translations.
  return outside->translate("booster_" + Utilities::ToLower(row.Name) + std::string(kind), row.*fallback);
}

}  // namespace

AmuletsManager::AmuletsManager() {
  // Looks the manager up at each call, so the functions kept in Stock hold no pointer to this
  // particular object.
  const auto self = [] { return Core::Instance()->amuletsManager.get(); };
  Stock::Of(RegularType::Amulet) = {
      [=](const RegularData& reward) { self()->IncreaseCurrentAmuletOwned(reward.idx, reward.amount); },
      [=](const RegularData& price, const std::string& action) {
        self()->DecreaseCurrentAmuletOwned(price.idx, action);
      },
      [=](const RegularData& reward) { return self()->GetCurrentAmuletOwned(reward.idx); },
  };
}

int AmuletsManager::GetCurrentAmuletOwned(int id) const { return Owned().at(id); }

int AmuletsManager::IncreaseCurrentAmuletOwned(int id, int amount, std::string_view freeCollectionType,
                                               std::string_view actionType) {
  BalanceReport report = Change(id, amount);
  report.earned = amount;
  // One report serves both texts, so the level is set anew before each sending. They differ in the
  // level used when the text names no kind: the normal one here, the weekend one for the action.
  report.level = LevelOf(freeCollectionType, NormalLevel());
  report.SendCollection(freeCollectionType);
  report.level = LevelOf(actionType, WeekendLevel());
  report.SendAction(actionType);
  return Owned().at(id);
}

int AmuletsManager::DecreaseCurrentAmuletOwned(int id, std::string_view actionType) {
  BalanceReport report = Change(id, -1);
  report.spent = 1;
  report.level = LevelOf(actionType, WeekendLevel());
  report.SendAction(actionType);
  return Owned().at(id);
}

std::string AmuletsManager::GetName(int id) const { return Translate(id, "", &BoosterDataRow::Name); }
std::string AmuletsManager::GetDescription(int id) const {
  return Translate(id, "_desc", &BoosterDataRow::Description);
}
std::string AmuletsManager::GetUsageInfo(int id) const {
  return Translate(id, "_usageinfo", &BoosterDataRow::UsageInfo);
}
int AmuletsManager::GetPrice(int id) const { return BoosterData::Rows().at(id).Price; }
