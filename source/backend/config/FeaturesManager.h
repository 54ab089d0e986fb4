#pragma once

#include <string>

// What a table could open one by one. The game's features know by themselves when they begin.
enum class FeaturesID {
  ItemCollection,
  Storage,
  HOCoin,
  HOLogo,
  ObserveMode,
  DailyQuest,
  Achievement,
  DailyBonus,
  Chest,
  NPC,
  Cat,
  Shop,
  M3Materials,
  M3Honey,
  Solitaire,
  Onet,
  M3Drop,
  SendMagnifier,
};

// Says which features are open. Its table is empty, so only the switch for all of them opens any.
class FeaturesManager {
 public:
  // Throws std::out_of_range for a feature that no table names.
  bool IsUnlocked(FeaturesID id) const;
  std::string GetFeatureName(FeaturesID id) const;
  std::string GetLockedDescription(FeaturesID id) const;
};
