#pragma once

#include <cstdint>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>

// One of the players who keep a small cloud alive: each has a name, a face and habits, and goes on from
// level to level with the clock. Nothing of them is stored: all follows from their number and the time.
class SimulatedPlayer {
 public:
  static constexpr int count = 200;

  explicit SimulatedPlayer(int number) : number(number) {}
  // None when the id is that of a real player.
  static std::optional<SimulatedPlayer> Find(const std::string& id);

  std::string Id() const;
  // As in the public part of a player's record.
  nlohmann::json Profile(std::int64_t now) const;

 private:
  // The same chance for the same question, from 0 up to `below`.
  int Chance(int question, int below) const;

  int number;
};
