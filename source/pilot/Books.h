#pragma once

#include <string>

#include "engine/OrderedMap.h"

// The books of coins and gems: what the game reports of each gain and each payment has to lead from one balance to
// the next, also over a new start. To be asked after each frame.
class Books {
 public:
  // Tells of money that came or went without a report; empty when all adds up.
  std::string Check();

 private:
  OrderedMap<std::string, double> balances;  // by currency, as reports name it
};
