/*
 * Keeps one list of the registered features and passes the moments of the game on to them. The
 * constructor puts each feature in its place, so that the list is sorted at all times and the
 * other methods simply walk through it. A moment that a feature left null is skipped.
 */
#include "shell/Feature.h"

#include <algorithm>
#include <utility>

#include "engine/Callback.h"

namespace {

constexpr std::string_view featureOrder[]{
    // The player's own
    "late prizes", "coupons", "treasure chest", "offers",
    // Events
    "events", "announcements", "login bonus", "level of the day", "moves collector", "quests",
    // What won levels bring
    "points", "vouchers", "lives", "star box", "teams",
    // More events
    "season", "weekend", "contest",
    // Services
    "loyalty", "reviews", "brand", "managers", "days",
    // Others
    "friends", "mails", "leaderboard", "tournaments", "tasks"};

struct NamedFeature {
  std::string_view name;
  Feature::Moments moments;
};
// Features register while the program's static objects are made, in no fixed order between files.
// A static inside a function exists from its first use, whoever comes first.
std::vector<NamedFeature>& AllFeatures() {
  static std::vector<NamedFeature> all;
  return all;
}

// The files' own order is one of chance.
auto PlaceOfFeature(const NamedFeature& feature) {
  // Compares by position, then by name: "coupons" at 1 comes before "events" at 4. An unlisted
  // name gets the end of the array, so such features come last, in alphabetical order.
  return std::pair(std::ranges::find(featureOrder, feature.name), feature.name);
}

}  // namespace

Feature::Feature(std::string_view name, const Moments& moments) {
  // The name is only a view, so its text must live as long as the list, as a literal does.
  const NamedFeature feature{name, moments};
  std::vector<NamedFeature>& all = AllFeatures();
  all.insert(std::ranges::upper_bound(all, PlaceOfFeature(feature), {}, &PlaceOfFeature), feature);
}

void Feature::Tell(void (*Moments::*moment)()) {
  for (const NamedFeature& feature : AllFeatures())
    if (const auto hear = feature.moments.*moment) Guard(nullptr, "feature", hear);
}

bool Feature::Any(bool (*Moments::*question)()) {
  // Stops at the first yes, so a question must not count on being asked of every feature.
  return std::ranges::any_of(AllFeatures(), [question](const NamedFeature& feature) {
    const auto ask = feature.moments.*question;
    return ask && ask();
  });
}

std::vector<Routine<> (*)()> Feature::WinShows() {
  std::vector<Routine<> (*)()> shows;
  for (const NamedFeature& feature : AllFeatures())
    if (feature.moments.showWin) shows.push_back(feature.moments.showWin);
  return shows;
}
