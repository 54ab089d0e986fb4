/*
 * Draws whole and broken numbers from one shared 64-bit generator, so each draw moves on what
 * later callers get.
 */
#include "engine/Random.h"

#include <random>

#include "engine/RunState.h"

namespace Random {
namespace {
RunState<std::mt19937_64> source(std::mt19937_64{std::random_device{}()});
}

void Seed(std::uint64_t seed) { source->seed(seed); }

int Range(int low, int high) {
  if (high <= low) return low;
  // Counted in 64 bits, since from -2000000000 to 2000000000 is more than an int holds.
  const auto span = static_cast<std::uint64_t>(static_cast<std::int64_t>(high) - low);
  return static_cast<int>(low + static_cast<std::int64_t>((*source)() % span));
}

float Range(float low, float high) {
  // The upper 53 bits fit a double exactly; divided by their largest value they reach both 0 and
  // 1.
  const double part = static_cast<double>((*source)() >> 11) / 9007199254740991.0;
  return static_cast<float>(low + (high - low) * part);
}

}  // namespace Random
