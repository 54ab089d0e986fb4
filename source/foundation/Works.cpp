/*
 * Compares and merges what devices last did, a missing device counting as 0. Compare asks Lacks
 * both ways; Join keeps the later date of each device.
 */
#include "foundation/Works.h"

#include <algorithm>

std::int64_t LastOf(const Works& works, const std::string& device) {
  const auto work = works.find(device);
  return work == works.end() ? 0 : work->second;
}

static bool Lacks(const Works& one, const Works& other) {
  return std::ranges::any_of(other, [&one](const auto& work) { return LastOf(one, work.first) < work.second; });
}

std::partial_ordering Compare(const Works& one, const Works& other) {
  const bool isMore = Lacks(other, one), isLess = Lacks(one, other);
  // Equal works lack nothing either way, so false <=> false gives equivalent.
  return isMore && isLess ? std::partial_ordering::unordered : isMore <=> isLess;
}

Works Join(Works one, const Works& other) {
  for (const auto& [device, date] : other) one[device] = std::max(one[device], date);
  return one;
}
