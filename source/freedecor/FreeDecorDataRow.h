#pragma once

#include <string>

// One piece of free decoration that can be had.
struct FreeDecorDataRow {
  int CategoryIdx = 0;
  int VariantIdx = 0;
  std::string Category;
  std::string DecorName;
  std::string Class;  // "Shop" or "Exclusive"
};
