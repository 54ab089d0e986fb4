/*
 * Computes a made-up player's whole record from a number and the time. Find turns an id back into
 * a number, Profile asks Chance one numbered question for each trait, and the same number gets the
 * same answer on every call. A changed question number or list length therefore changes players
 * who are already known.
 */
#include "cloud/SimulatedPlayer.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <nlohmann/json.hpp>

namespace {

constexpr std::string_view prefix = "neighbour-";
constexpr std::int64_t day = 86'400'000;
constexpr std::int64_t opening = 1'767'225'600'000;  // 2026-01-01: the first of them began to play
constexpr int levelsARoom = 40, rooms = 3, lastLevel = 500;

constexpr std::array names{"Ada",  "Ben",  "Cleo", "Dina", "Emil",  "Fay",   "Gus",  "Hana", "Ivo",
                           "Jara", "Kim",  "Lea",  "Milo", "Nora",  "Otto",  "Pia",  "Quin", "Rosa",
                           "Sami", "Tess", "Uma",  "Vito", "Wanda", "Xenia", "Yara", "Zeno"};
constexpr std::array endings{"", "", "bell", "berry", "leaf", "moon", "wood", "sky"};
constexpr std::array countries{"DE", "US", "FR", "ID", "GB", "ES", "PL", "CA"};

}  // namespace

std::optional<SimulatedPlayer> SimulatedPlayer::Find(const std::string& id) {
  if (!id.starts_with(prefix)) return {};
  const int number = std::atoi(id.c_str() + prefix.size());
  const SimulatedPlayer player(number);
  // "neighbour-07" and "neighbour-7x" both read as 7, but Id gives "neighbour-7", so only the
  // exact spelling of 0 to 199 is found.
  return number >= 0 && number < count && player.Id() == id ? std::optional(player) : std::nullopt;
}

std::string SimulatedPlayer::Id() const { return std::string(prefix) + std::to_string(number); }

int SimulatedPlayer::Chance(int question, int below) const {
  // The added 1 keeps number 0 with question 0 off zero, which the mixing below would leave at
  // zero.
  std::uint64_t mixed = static_cast<std::uint64_t>(number) * 1'000'003 + static_cast<std::uint64_t>(question) + 1;
  for (int i = 0; i < 3; ++i) {
    mixed ^= mixed >> 31;
    mixed *= 0x9E37'79B9'7F4A'7C15;
  }
  return static_cast<int>((mixed >> 33) % static_cast<std::uint64_t>(below));
}

// Some begin with a level in three days, others with five a day; each plays at an hour of their own.
nlohmann::json SimulatedPlayer::Profile(std::int64_t now) const {
  // Their hour as it last came at or before now: for hour 8 that is 8:00 today at 10:00 UTC, but
  // 8:00 yesterday at 6:00.
  const std::int64_t first = opening + Chance(1, 60) * day, lastPlayed = now - (now - Chance(2, 24) * day / 24) % day;
  // The later a level, the longer it takes: nobody ever stands still at the end.
  const double days = std::max(static_cast<double>(lastPlayed - first) / day, 0.0), pace = (1 + Chance(3, 15)) / 3.0;
  // 100 days at the highest pace of 5 give 500 * (1 - 1/e), which is level 316.
  const int levels = static_cast<int>(lastLevel * (1 - std::exp(-days * pace / lastLevel)));
  // Level 39 is in room 0, 40 in room 1, and from 80 on it stays at room 2.
  const int room = std::min(levels / levelsARoom, rooms - 1);
  nlohmann::json unlocked = nlohmann::json::array();
  for (int i = 0; i < rooms; ++i) unlocked.push_back(i <= room);
  return {{"a", std::string(names[Chance(5, names.size())]) + endings[Chance(6, endings.size())]},
          {"b", levels},
          {"c", unlocked},
          {"d", lastPlayed},
          {"e", room},
          {"i", countries[Chance(7, countries.size())]},
          {"m", first},
          {"o", "animal" + std::to_string(1 + Chance(8, 13)) + "_face"}};
}
