#pragma once

#include <map>
#include <string>
#include <vector>

#include "backend/config/BuildConfig.h"
#include "board/BoosterData.h"
#include "board/levels/LevelDesign.h"
#include "board/levels/LevelSpendingType.h"
#include "foundation/Singleton.h"

// Finds and reads level files, and keeps what counts for the level that is being played: its kind,
// how often it was lost, what was spent on it and which boosters were chosen.
class LevelData final : public Singleton<LevelData> {
 public:
  void Init(BuildConfig details) { levelDetails = std::move(details); }

  BuildConfig::LevelType CurrentLevelType = BuildConfig::LevelType::Normal;
  // Of the long road, not of an event.
  bool IsNormal() const { return CurrentLevelType == BuildConfig::LevelType::Normal; }
  int currentLevelFailCount = 0;
  std::vector<BoosterDataRow> usedBoosterID;
  std::vector<BoosterDataRow> ownBoosters;  // of these, those from the player's stock: they are paid with the try
  BuildConfig levelDetails;

  int CurrentLevelCount() const { return levelDetails.levelCount; }
  // All normal levels are won: challenge levels follow.
  bool HasPassedNormalLeveling() const;
  // What reports call the kind that is played: "Normal", or "challenge_level" after these.
  std::string KindForReports() const;
  // What players call the next level of that kind: "Level 27".
  std::string Title(BuildConfig::LevelType type) const;

  // Both throw when the level can't be read, and say why. Levels count from 0. Challenge levels
  // replay the normal ones from the 201st on, with fewer moves.
  std::shared_ptr<LevelDesign> LoadLevel(int level, bool challengingMode) const;
  static std::shared_ptr<LevelDesign> ParseDesign(XmlElement session);

  // How much new chips favour the goals' colours, after lost attempts; 0 is not at all.
  int GetHelperLevel() const;
  // The dearest head-start booster that the player owns, after every third loss; else none.
  const BoosterDataRow* CheckUseBoosterOffer() const;

  // --- Counters of the player's record, saved at once
  void ResetLevelSpendingData();
  void AddLevelSpendingData(LevelSpendingType type, int amount);
  int GetLevelSpendingData(LevelSpendingType type) const;
  // For reports: three kinds of bombs each, by the counter's name.
  std::map<std::string, int> GetUsedHeadStartBooster() const;
  std::map<std::string, int> GetBonusBooster() const;
  std::map<std::string, int> GetGeneratedBooster() const;
};
