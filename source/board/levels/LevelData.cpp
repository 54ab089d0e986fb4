/*
 * Answers questions about the level in play from the player's record: its kind and title, how much
 * help is due, which booster to offer and what was spent. Several answers change once the normal
 * levels are passed, which is judged by the count in levelDetails, so that has to be set before.
 * The spending counters are reached through one helper, and each change to them is saved at once.
 */
#include "board/levels/LevelData.h"

#include <algorithm>

#include "engine/EnumNames.h"
#include "foundation/Outside.h"
#include "foundation/Requirements.h"
#include "foundation/SaveManager.h"
#include "foundation/kit/Collections.h"
#include "shell/language/RightToLeft.h"

bool LevelData::HasPassedNormalLeveling() const {
  // Levels count from 0, so with 300 of them the last is 299, and a record of 300 means that it is
  // passed.
  return SaveManager::publicData().currentLevelPlayed >= levelDetails.levelCount;
}

std::string LevelData::KindForReports() const {
  const bool isChallenge = IsNormal() && HasPassedNormalLeveling();
  return isChallenge ? "challenge_level" : std::string(EnumName(CurrentLevelType));
}

std::string LevelData::Title(BuildConfig::LevelType type) const {
  const PlayerData& player = SaveManager::playerData();
  const auto title = [](const char* key, const char* fallback, int level) {
    // The record counts from 0 and players from 1, so a stored 26 is shown as 27.
    return Utilities::InReadingOrder({outside->translate(key, fallback), " ", std::to_string(level + 1)});
  };
  switch (type) {
    case BuildConfig::LevelType::Normal:
      return HasPassedNormalLeveling() ? title("challenge", "Challenge", player.privateData.currentChallengingLevel)
                                       : title("level", "Level", player.publicData.currentLevelPlayed);
    case BuildConfig::LevelType::WeeklyEvent:
      if (const auto& progress = player.privateData.weeklyEventProgress)
        return title("stage", "Stage", progress->currentLevel);
      break;
    case BuildConfig::LevelType::LevelOfTheDay: return outside->translate("special_level", "Special Level");
  }
  // Reached by a weekly event without progress and by kinds that have no case above.
  return {};
}

// Normal levels help sooner and more, the earlier the level.
int LevelData::GetHelperLevel() const {
  const PlayerData& player = SaveManager::playerData();
  if (CurrentLevelType == BuildConfig::LevelType::WeeklyEvent) {
    const auto& progress = player.privateData.weeklyEventProgress;
    // Whole division: the first two losses give no help, the third gives 1 and the sixth 2.
    return progress ? Utils::Get(player.weeklyEventFailCount, static_cast<std::size_t>(progress->currentLevel)) / 3 : 0;
  }
  if (!IsNormal()) return 0;
  const int losses = player.consecutiveFailCount / 3;
  // Challenge levels take one step of help for every three losses, without the extra for early
  // levels.
  if (losses == 0 || HasPassedNormalLeveling()) return losses;
  const int hundreds = std::min(2, player.publicData.currentLevelPlayed / 100);
  // For 3, 6 and 9 losses this gives 5, 8, 11 below level 100, then 3, 5, 7 below level 200, and
  // 1, 2, 3 from there on. The last row equals the plain count, so help doesn't jump when
  // challenge levels begin.
  return (3 - hundreds) * (losses - 1) + 5 - 2 * hundreds;
}

const BoosterDataRow* LevelData::CheckUseBoosterOffer() const {
  // 0 is a multiple of 3 as well, so it needs its own check, or the offer would come before any
  // loss.
  if (currentLevelFailCount == 0 || currentLevelFailCount % 3 != 0) return nullptr;
  const std::vector<int>& owned = SaveManager::privateData().currentAmulet;
  const BoosterDataRow* dearest = nullptr;
  for (const BoosterDataRow& row : BoosterData::Rows())
    if (row.Type == "HeadStartBooster" && Utils::Get(owned, static_cast<std::size_t>(row.Idx)) > 0 &&
        Utilities::CheckRequirements(SaveManager::publicData().currentRoom, row.Requirements) &&
        (!dearest || row.Price > dearest->Price))
      dearest = &row;
  return dearest;
}

// --- Counters of the player's record

namespace {

int& Spending(LevelSpendingType type) {
  // The enum's number is the index in the saved record, so new types belong at the end: moving one
  // would give old counters another meaning. The reference lets callers change the record itself.
  return SaveManager::privateData().currentNormalLvlSpending.at(static_cast<std::size_t>(type));
}

std::map<std::string, int> SpendingOf(std::initializer_list<LevelSpendingType> types) {
  std::map<std::string, int> spending;
  // The enum's names become the keys in reports, so renaming a type renames its key.
  for (const LevelSpendingType type : types) spending[std::string(EnumName(type))] = Spending(type);
  return spending;
}

}  // namespace

void LevelData::AddLevelSpendingData(LevelSpendingType type, int amount) {
  Spending(type) += amount;
  SaveManager::SaveGame();
}

void LevelData::ResetLevelSpendingData() {
  for (int& counter : SaveManager::privateData().currentNormalLvlSpending) counter = 0;
  SaveManager::SaveGame();
}

int LevelData::GetLevelSpendingData(LevelSpendingType type) const { return Spending(type); }

std::map<std::string, int> LevelData::GetUsedHeadStartBooster() const {
  using enum LevelSpendingType;
  return SpendingOf({HeadStartDrill, HeadStartBomb, HeadStartBattery});
}
std::map<std::string, int> LevelData::GetBonusBooster() const {
  using enum LevelSpendingType;
  return SpendingOf({BonusDrill, BonusBomb, BonusBattery});
}
std::map<std::string, int> LevelData::GetGeneratedBooster() const {
  using enum LevelSpendingType;
  return SpendingOf({GenerateDrill, GenerateBomb, GenerateBattery});
}
