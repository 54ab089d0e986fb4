#pragma once

#include <functional>
#include <string>

#include "engine/Vector2.h"
#include "foundation/RegularData.h"

// How one kind of reward is given, taken back and counted. The first stocks change the player's
// record alone; the manager of a kind puts its own operations in their place when it starts:
//   Stock::Of(RegularType::Money).add = [](const RegularData& reward) { ... };
struct Stock {
  std::function<void(const RegularData&)> add;
  std::function<void(const RegularData&, const std::string& actionType)> subtract;
  std::function<double(const RegularData&)> owned;
  // Shows how it goes to its counter, from a place in the world. Only what has a counter can.
  std::function<void(const RegularData&, Vector2 from)> flyToCounter = nullptr;
  // No "+1" rises when it's given: it isn't counted, or has a window of its own.
  bool isSilent = false;

  static Stock& Of(RegularType type);
};
