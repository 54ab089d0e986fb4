#pragma once

#include <cstdint>
#include <nlohmann/json_fwd.hpp>
#include <optional>
#include <string>

// The course of a race in one room of fifty, as its simulated rivals run it. When the room opens, their totals
// are spread around what its first player usually earns, and then they never change: nobody speeds up because
// the player does. They score mostly at the hour of the day at which the room opened, early, steadily or late.
struct Race {
  static constexpr int places = 50, rivals = places - 1;

  std::string seed;         // the room: another one has another race
  std::string league;       // as in "Silver"; higher ones have better rivals
  std::string statistic;    // what counts, as in "destroy_tile_any"
  double levels = 0;        // that the first player would usually win until the end
  std::int64_t opened = 0;  // milliseconds since 1970
  std::int64_t end = 0;

  // None where there is none, or only a part any more: old ones are forgotten little by little.
  static std::optional<Race> Read(const nlohmann::json& kept, const std::string& seed);
  nlohmann::json Write() const;

  // What a rival has at that time. Number 0 ends first, and the last three never play.
  int Points(int rival, std::int64_t now) const;
  // More than anybody can have who has won so many levels.
  int Limit(int levels) const;
};
