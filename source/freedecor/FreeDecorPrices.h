#pragma once

#include <string>
#include <vector>

#include "foundation/RegularData.h"

struct FreeDecorDataRow;

// What free decoration costs, and how much of it the player has room for.
namespace FreeDecorPrices {

struct Price {
  float amount = 0;
  std::string currency;

  std::string Text() const;  // with its icon, or "FREE"
  std::vector<RegularData> AsRegular() const;
  bool CanPay() const;
};
// The first piece of some categories is free once.
bool IsFree(const FreeDecorDataRow& row);
Price PriceOf(const FreeDecorDataRow& row);

// --- The inventory counts all that is owned, placed or not
int Capacity();
bool HasRoom();
struct Step {
  int capacity;
  int gems;
};
// The next enlargement; none at the greatest.
const Step* NextStep();

}  // namespace FreeDecorPrices
