#pragma once

#include <charconv>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

// For readers of the small texts in data tables, which are written in English letters.
namespace Utilities {

// Always one part at least; parts keep their blanks.
std::vector<std::string> Split(std::string_view text, std::string_view separator);
std::string ToLower(std::string_view text);
// Wherever `what` stands.
std::string Replace(std::string text, std::string_view what, std::string_view with);

// The whole text as a whole number. Throws when it is none.
template <class Int = int>
Int ParseNumber(std::string_view text) {
  Int number = 0;
  const char* const end = text.data() + text.size();
  const auto read = std::from_chars(text.data(), end, number);
  if (read.ec != std::errc() || read.ptr != end)
    throw std::invalid_argument("no whole number: \"" + std::string(text) + "\"");
  return number;
}

}  // namespace Utilities
