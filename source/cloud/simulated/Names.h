#pragma once

#include <string_view>

// What simulated people are called, and where they come from.
namespace Names {

constexpr int count = 400;

struct Name {
  std::string_view name;
  std::string_view country;  // as in "DE"
};
// Neighbours in the order come from different countries.
Name At(int index);

}  // namespace Names
