#include "cloud/simulated/Race.h"

#include <algorithm>
#include <array>
#include <cmath>
#include <nlohmann/json.hpp>
#include <numbers>

#include "cloud/simulated/Chance.h"
#include "cloud/simulated/Spans.h"

namespace {

constexpr int idle = 3;
constexpr std::int64_t quiet = 120'000;  // before the end, when nobody scores: a lead then is safe

// What the best rival has, beside the first player as they usually play.
struct Leader {
  std::string_view league;
  double strength;
};
constexpr std::array leaders{Leader{"Wooden", 1.2}, Leader{"Bronze", 1.4},  Leader{"Silver", 1.6},
                             Leader{"Gold", 1.9},   Leader{"Emerald", 2.2}, Leader{"Sapphire", 2.5}};

// What a won level brings, as a bot plays levels 6 to 330.
struct Worth {
  std::string_view statistic;
  int points;
  int step = 1;  // in which real players get them
};
constexpr std::array worths{Worth{"destroy_tile_any", 98}, Worth{"generate_keys", 7}, Worth{"earn_moves", 11},
                            Worth{"generate_drill", 4},    Worth{"generate_bomb", 1}, Worth{"complete_level", 1},
                            Worth{"earn_points", 100, 10}};
constexpr Worth oneColour{"", 17};

Worth Of(const std::string& statistic) {
  const auto found =
      std::find_if(worths.begin(), worths.end(), [&](const Worth& w) { return w.statistic == statistic; });
  return found == worths.end() ? oneColour : *found;
}

double Strength(const std::string& league) {
  const auto found = std::find_if(leaders.begin(), leaders.end(), [&](const Leader& l) { return l.league == league; });
  return found == leaders.end() ? leaders[0].strength : found->strength;
}

// Hours of play since the room opened: most at that time of day, hardly any twelve hours later.
double Active(double hours) {
  constexpr double turn = 2 * std::numbers::pi / 24;
  return hours + 0.9 / turn * std::sin(turn * hours);
}

}  // namespace

std::optional<Race> Race::Read(const nlohmann::json& kept, const std::string& seed) {
  for (const char* member : {"league", "statistic", "levels", "opened", "end"})
    if (!kept.is_object() || !kept.contains(member)) return {};
  return Race{.seed = seed,
              .league = kept["league"],
              .statistic = kept["statistic"],
              .levels = kept["levels"],
              .opened = kept["opened"],
              .end = kept["end"]};
}

nlohmann::json Race::Write() const {
  return {{"league", league}, {"statistic", statistic}, {"levels", levels}, {"opened", opened}, {"end", end}};
}

int Race::Points(int rival, std::int64_t now) const {
  if (rival >= rivals - idle) return 0;
  const auto chance = [&](const char* question, int about = 0) { return Chance(seed + question, rival, about); };
  const double total = levels * Strength(league) * std::pow(0.93, rival) * std::exp(0.08 * (2 * chance("form") - 1));
  const double start = 0.15 + 0.15 * chance("start");
  constexpr std::array hastes{1.0, 1.0, 0.7, 1.5};  // steady, steady, early, late
  const double haste = hastes[static_cast<std::size_t>(4 * chance("haste"))];

  const double length = std::max(static_cast<double>(end - opened) / hour, 0.1);
  const double passed = static_cast<double>(std::clamp(now, opened, std::max(opened, end - quiet)) - opened) / hour;
  const double share = std::min(Active(passed) / Active(length), 1.0);
  // Whole levels, each with a little more or less.
  const int won =
      std::max(1, static_cast<int>(total * (start + (1 - start) * std::pow(share, haste)) + chance("luck")));
  const Worth worth = Of(statistic);
  const double points = worth.points * (won + chance("level", won) - 0.5);
  return std::max(1, static_cast<int>(std::lround(points / worth.step))) * worth.step;
}

// They bring good players several times the usual, and the last ones may not be counted yet.
int Race::Limit(int levels) const {
  constexpr std::int64_t uncounted = 4, several = 5;
  if (levels <= 0) return 0;
  return static_cast<int>(std::min<std::int64_t>(several * Of(statistic).points * (levels + uncounted), INT32_MAX));
}
