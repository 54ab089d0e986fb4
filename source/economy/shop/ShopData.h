#pragma once

#include <string_view>
#include <vector>

#include "economy/shop/ShopDataRow.h"

// All that can be bought for money, and what reward points are exchanged for.
namespace ShopData {

const std::vector<ShopDataRow>& Rows();
// By its product id, or none.
const ShopDataRow* Find(std::string_view id);

}  // namespace ShopData
