#include "foundation/kit/URandom.h"

#include <algorithm>
#include <cmath>

namespace {

constexpr std::int32_t modulus = 325648;

// Whole numbers wrap at 32 bits, as unsigned ones do.
std::int32_t Step(std::int32_t value) {
  return static_cast<std::int32_t>(static_cast<std::uint32_t>(value) * 123856u + 270312u);
}

std::int32_t Hash(std::string_view text) {
  std::uint32_t hash = 2166136261u;
  for (const char letter : text) hash = (hash ^ static_cast<unsigned char>(letter)) * 16777619u;
  return static_cast<std::int32_t>(hash);
}

std::int32_t Code(std::string_view key) {
  const auto part = static_cast<double>(Hash(key) % 9651348);
  return static_cast<std::int32_t>(std::fmod(static_cast<float>(part * part * part), 7645289.f));
}

}  // namespace

float URandom::Value(std::string_view key) {
  std::int32_t start;
  if (key.empty())
    start = last = Step(last) % modulus;
  else
    start = static_cast<std::int32_t>(static_cast<std::uint32_t>(seed) + static_cast<std::uint32_t>(Code(key)));
  return std::abs(std::fmod(static_cast<float>(Step(start)), static_cast<float>(modulus)) /
                  static_cast<float>(modulus));
}

int URandom::Range(int a, int b, std::string_view key) {
  const auto [low, high] = std::minmax(a, b);
  // A statement of its own: one with the sum could be rounded once only on some processors.
  const float way = (static_cast<float>(high) + 1 - static_cast<float>(low)) * Value(key);
  return std::min(high, static_cast<int>(std::floor(static_cast<float>(low) + way)));
}
