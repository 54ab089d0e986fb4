#include "foundation/RegularData.h"

#include "foundation/Utilities.h"

void RegularData::UpdateAmount(int newAmount) {
  amount = newAmount;
  amountString = Utilities::AddCommas(newAmount);
}
