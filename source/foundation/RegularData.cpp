#include "foundation/RegularData.h"

#include "foundation/Utilities.h"

bool IsPeriod(RegularType type) {
  return type == RegularType::InfiniteLife || type == RegularType::InfiniteDrill || type == RegularType::InfiniteBomb ||
         type == RegularType::InfiniteBattery;
}

void RegularData::UpdateAmount(int newAmount) {
  amount = newAmount;
  amountString = Utilities::AddCommas(newAmount);
}
