/*
 * Keeps the number of a reward and its shown text together and tells apart the types that last for
 * a time, which the parser of reward texts shows as durations.
 */
#include "foundation/RegularData.h"

#include "engine/Fields.h"
#include "foundation/Utilities.h"

bool IsPeriod(RegularType type) {
  return type == RegularType::InfiniteLife || type == RegularType::InfiniteDrill || type == RegularType::InfiniteBomb ||
         type == RegularType::InfiniteBattery;
}

void RegularData::UpdateAmount(int newAmount) {
  amount = newAmount;
  amountString = Utilities::AddCommas(newAmount);
}

void RegularData::Describe(Fields& f) {
  f("type", type)("amount", amount)("amountString", amountString)("name", name)("texture", texture)("idx", idx);
  f("additionalData", additionalData);
}
