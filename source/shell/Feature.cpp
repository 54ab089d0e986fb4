#include "shell/Feature.h"

#include <algorithm>
#include <utility>

#include "engine/Callback.h"

namespace {

constexpr std::string_view featureOrder[]{
    // The player's own
    "treasure chest", "offers",
    // Events
    "events", "announcements", "login bonus", "level of the day", "moves collector", "quests", "season", "weekend",
    "contest",
    // Services
    "loyalty", "reviews", "brand", "managers", "days",
    // Others
    "friends", "mails", "leaderboard", "tournaments", "tasks"};

struct NamedFeature {
  std::string_view name;
  Feature::Moments moments;
};
std::vector<NamedFeature>& AllFeatures() {
  static std::vector<NamedFeature> all;
  return all;
}

// The files' own order is one of chance.
auto PlaceOfFeature(const NamedFeature& feature) {
  return std::pair(std::ranges::find(featureOrder, feature.name), feature.name);
}

}  // namespace

Feature::Feature(std::string_view name, const Moments& moments) {
  const NamedFeature feature{name, moments};
  std::vector<NamedFeature>& all = AllFeatures();
  all.insert(std::ranges::upper_bound(all, PlaceOfFeature(feature), {}, &PlaceOfFeature), feature);
}

void Feature::Tell(void (*Moments::*moment)()) {
  for (const NamedFeature& feature : AllFeatures())
    if (const auto hear = feature.moments.*moment) Guard(nullptr, "feature", hear);
}

std::vector<Routine<> (*)()> Feature::WinShows() {
  std::vector<Routine<> (*)()> shows;
  for (const NamedFeature& feature : AllFeatures())
    if (feature.moments.showWin) shows.push_back(feature.moments.showWin);
  return shows;
}
