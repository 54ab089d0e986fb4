#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/DateTime.h"

// What stands beside the board as a level is won is a promise: points of a race, coupons of the season, moves for the
// basket. Home has to have them. To be asked after each frame.
class Promises {
 public:
  // Tells what is missing; empty when all came.
  std::string Check();

 private:
  struct Promise {
    std::string what;
    int expected = 0;
    std::function<int()> owned;
  };
  static std::vector<Promise> OfThisLevel();

  std::vector<Promise> promises;
  bool isWon = false;
  DateTime day;
};
