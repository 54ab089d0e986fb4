#pragma once

#include <cstdint>
#include <utility>
#include <vector>

// Chance, from one source that can be seeded: the same seed gives the same game.
namespace Random {

void Seed(std::uint64_t seed);

// A whole number from `low` up to, but without, `high`; `low` when there is none between.
int Range(int low, int high);
// A number between the two, both ends included.
float Range(float low, float high);
inline float Value() { return Range(0.f, 1.f); }
inline bool IsOneIn(int many) { return Range(0, many) == 0; }

template <class T>
const T& Choice(const std::vector<T>& list) {
  return list[static_cast<std::size_t>(Range(0, static_cast<int>(list.size())))];
}

template <class T>
void Shuffle(std::vector<T>& list) {
  for (int i = static_cast<int>(list.size()) - 1; i > 0; --i) std::swap(list[i], list[Range(0, i + 1)]);
}

}  // namespace Random
