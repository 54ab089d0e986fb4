#pragma once

#include <cstdio>
#include <string>
#include <string_view>

// Tells how a program is started: to who asks for it, and to who starts it wrongly.
namespace Usage {

inline bool IsAskedFor(int count, char** arguments) { return count > 1 && std::string_view(arguments[1]) == "--help"; }

// Returns what the program ends with.
inline int Tell(std::string_view usage, const std::string& fault = {}) {
  std::FILE* place = fault.empty() ? stdout : stderr;
  if (!fault.empty()) std::fprintf(place, "%s\n", fault.c_str());
  std::fprintf(place, "usage: %s\n", usage.data());
  return fault.empty() ? 0 : 2;
}

}  // namespace Usage
