#pragma once

struct ShopDataRow;

// What the shop lists at this moment.
namespace ShopRules {

bool IsShown(const ShopDataRow& row);
// Whether the row goes at some time, and in how many seconds; below 0 when it is over.
bool CountsDown(const ShopDataRow& row);
double TimeLeft(const ShopDataRow& row);
// The same of the offer that ends next; below 0 without any.
double NextEnd();

}  // namespace ShopRules
