/*
 * Turns a player's lost games into a level of help, by rules that depend on the type of level.
 */
#include "board/LevelData.h"

#include <algorithm>

#include "foundation/SaveManager.h"
#include "foundation/kit/Collections.h"

bool LevelData::HasPassedNormalLeveling() const {
  return SaveManager::playerData().publicData.currentLevelPlayed >= levelDetails.levelCount;
}

// Normal levels help sooner and more, the earlier the level.
int LevelData::GetHelperLevel() const {
  const PlayerData& player = SaveManager::playerData();
  if (CurrentLevelType == BuildConfig::LevelType::WeeklyEvent) {
    const auto& progress = player.privateData.weeklyEventProgress;
    // Whole threes count: 7 failures give 2. Without progress there is no help.
    return progress ? Utils::Get(player.weeklyEventFailCount, static_cast<std::size_t>(progress->currentLevel)) / 3 : 0;
  }
  if (CurrentLevelType != BuildConfig::LevelType::Normal) return 0;
  const int losses = player.consecutiveFailCount / 3;
  // Without this return, 0 losses would still give help by the formula below.
  if (losses == 0 || HasPassedNormalLeveling()) return losses;
  const int hundreds = std::min(2, player.publicData.currentLevelPlayed / 100);
  // Six failures make 2 losses: at level 50 that gives 3 * 1 + 5 = 8, at level 250 only 1 * 1 + 1
  // = 2.
  return (3 - hundreds) * (losses - 1) + 5 - 2 * hundreds;
}
