#pragma once

// What the board kit's own profile of the player counts (CurrentUser.h). Progress in the game is PlayerData.
enum class ItemID {
  coin = 0,
  life = 1,
  lifeslot = 2,  // how many lives the refill fills up to
  extramoves = 10,
  paint = 11,
  surprise = 12,
  pearl = 13,
  spin = 14,
  hammer = 100,
  firework = 101,
  shuffle = 102,
  saw = 103,
};
