#pragma once

// What the kit's own profile counts.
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
