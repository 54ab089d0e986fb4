#pragma once

// Kinds of advertisements, and the places in the game that offer one.
enum class AdsID { SuccessLevelComplete, Helper, Neutral, Interstitial };

enum class AdsTarget {
  None,
  SpinWheel,
  LoginBonus,
  LevelFailed,
  HammerBooster,
  StarBox,
  DailyBonus,
  LevelOfTheDay,
  WeeklyEvent,
  CalendarBonus,
  LevelCompleteBonus,
  BoosterAdsHelper,
  FreeDecorPromo,
};
