#pragma once

struct ShopDataRow;

// What the shop lists at this moment.
namespace ShopRules {

bool IsShown(const ShopDataRow& row);
// Whether it can be bought once more.
bool IsLeft(const ShopDataRow& row);
// Seconds until the row goes; below 0 when it stays, or is over.
double TimeLeft(const ShopDataRow& row);
// The same of the offer that ends next; below 0 without any.
double NextEnd();

}  // namespace ShopRules
