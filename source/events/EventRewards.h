#pragma once

#include <string>
#include <vector>

#include "foundation/RegularData.h"

// What events give, from the texts that their makers set.
namespace EventRewards {

// One of each group, "500 money|1 saw,1 hammer". Furniture, "free_decor_max_100:1", takes the place of the first coins
// while a piece of it is to be had and the inventory has room; else the text stays as it is.
std::vector<RegularData> Draw(const std::string& text, const std::string& furniture = {});

}  // namespace EventRewards
