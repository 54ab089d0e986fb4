/*
 * Keeps functions in a list made on first use, and runs them in order of arrival.
 */
#include "engine/WhileHidden.h"

#include <vector>

namespace {
std::vector<void (*)()>& All() {
  static std::vector<void (*)()> all;
  return all;
}
}  // namespace

WhileHidden::WhileHidden(void (*work)()) { All().push_back(work); }

void WhileHidden::RunAll() {
  for (void (*work)() : All()) work();
}
