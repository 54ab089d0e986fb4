/*
 * Keeps a map from names to functions, which samples fill as they are constructed and Sample::Open
 * searches.
 */
#include "pilot/Sample.h"

#include <functional>
#include <map>
#include <string>

#include "shell/windows/WindowManager.h"

namespace {

using Samples = std::map<std::string, void (*)(), std::less<>>;
Samples& All() {
  // Made on first use, since static samples in other files may be constructed before this file's
  // own statics.
  static Samples samples;
  return samples;
}

}  // namespace

// A name that is already taken keeps its first function, as emplace replaces nothing.
Sample::Sample(std::string_view name, void (*open)()) { All().emplace(name, open); }

void Sample::Open(std::string_view name) {
  const auto sample = All().find(name);
  if (sample != All().end()) return sample->second();
  Windows().ShowWindow(name);
}
