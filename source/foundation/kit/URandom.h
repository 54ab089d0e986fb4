#pragma once

#include <cstdint>
#include <string_view>

// Chance that can be repeated: equal seeds give equal choices on every device. Levels choose their
// chip colours with it, so its numbers must never change.
class URandom {
 public:
  explicit URandom(std::int32_t seed) : seed(seed), last(seed) {}

  // From 0 up to, but without, 1. With a key it depends on seed and key alone, and the sequence of
  // the calls without one stays as it is.
  float Value(std::string_view key = {});
  // Both ends included, in any order.
  int Range(int a, int b, std::string_view key = {});

 private:
  std::int32_t seed;
  std::int32_t last;
};
