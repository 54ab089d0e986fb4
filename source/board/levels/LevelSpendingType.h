#pragma once

// What players spend on a level and get in it, counted in their record by these numbers.
enum class LevelSpendingType {
  Gem,
  HeadStartBooster,
  Booster,
  AddMoveAds,
  HammerAds,
  InterstitialAds,
  HeadStartDrill,
  HeadStartBomb,
  HeadStartBattery,
  BonusDrill,
  BonusBomb,
  BonusBattery,
  GenerateDrill,
  GenerateBomb,
  GenerateBattery,
  HeadstartBoosterAds,
};
