#pragma once

#include <functional>
#include <string>

#include "foundation/RegularData.h"

// How one kind of reward is given, taken back and counted. The first stocks change the player's
// record alone; the manager of a kind puts its own operations in their place when it starts:
//   Stock::Of(RegularType::Money).add = [](const RegularData& reward) { ... };
struct Stock {
  std::function<void(const RegularData&)> add;
  std::function<void(const RegularData&, const std::string& actionType)> subtract;
  std::function<double(const RegularData&)> owned;

  static Stock& Of(RegularType type);
};
