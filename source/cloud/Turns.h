#pragma once

#include <chrono>
#include <cstddef>
#include <cstdint>
#include <set>
#include <string>
#include <tuple>
#include <unordered_map>

// Whose turn it is among those that wait: who has taken least time, and of those who have taken about the same who came
// first. Who comes anew or comes back begins a little behind the last one, so that nobody saves up time by staying
// away, a crowd that came long before has no advantage, and one that keeps coming lets others have their turn.
class Turns {
 public:
  void Wait(const std::string& who);
  bool IsEmpty() const { return waiting.empty(); }
  // Who no longer waits then.
  std::string Next();
  void Take(const std::string& who, std::chrono::duration<double> time);

 private:
  std::set<std::tuple<std::int64_t, std::uint64_t, std::string>> waiting;
  std::unordered_map<std::string, double> taken;  // in portions of time
  double least = 0;
  std::uint64_t count = 0;
};
