#pragma once

// What gems are spent on, as reports name it.
enum class GemSpending {
  WeeklyEvent,
  LevelOfTheDay,
  RefillLives,
  AddMove,
  BuyHammer,
  BuySaw,
  BuyScraper,
  BuyShuffle,
  BoosterShop,
  FreeDecorPromo,
  TaskRefresh,
  ExpandFreeDecor,
};
