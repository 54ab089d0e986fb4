#pragma once

#include <cstdint>

// Spans of time as the cloud counts it: in milliseconds.
constexpr std::int64_t minute = 60'000, hour = 60 * minute, day = 24 * hour;

// A span between the two, by a chance from 0 to 1.
inline std::int64_t Between(std::int64_t from, std::int64_t until, double chance) {
  return from + static_cast<std::int64_t>(static_cast<double>(until - from) * chance);
}
