/*
 * Orders those who wait by the time they took, in portions of 10 milliseconds; Next needs somebody
 * waiting.
 */
#include "cloud/Turns.h"

#include <algorithm>

void Turns::Wait(const std::string& who) {
  constexpr std::size_t mostKnown = 100'000;
  // Wait would lift these to `least` + 1 anyway, so forgetting them changes nothing.
  if (taken.size() >= mostKnown) std::erase_if(taken, [this](const auto& each) { return each.second <= least; });
  double& own = taken[who];
  own = std::max(own, least + 1);
  // Whole portions only: 3.2 and 3.9 tie, and `count` decides.
  waiting.emplace(static_cast<std::int64_t>(own), ++count, who);
}

std::string Turns::Next() {
  const auto next = waiting.begin();
  least = static_cast<double>(std::get<std::int64_t>(*next));
  std::string who = std::get<std::string>(*next);
  waiting.erase(next);
  return who;
}

void Turns::Take(const std::string& who, std::chrono::duration<double> time) {
  constexpr std::chrono::duration<double> portion(0.01);
  taken[who] += time / portion;
}
