#pragma once

#include <string_view>
#include <vector>

// A pack of boosters for gems.
struct BoosterShopDataRow {
  const char* Id;
  int Pair;  // both sizes of a pack have the same; never two of them are on offer
  const char* Items;
  int Price;  // gems
  bool isSeasonal = false;
};

// What the booster shop draws its offers from.
namespace BoosterShopData {

const std::vector<BoosterShopDataRow>& Rows();
// The first of that id, or none.
const BoosterShopDataRow* Find(std::string_view id);

}  // namespace BoosterShopData
