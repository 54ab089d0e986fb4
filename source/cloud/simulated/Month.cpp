#include "cloud/simulated/Month.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <chrono>
#include <climits>
#include <map>
#include <nlohmann/json.hpp>

#include "cloud/DueWork.h"
#include "cloud/Ordered.h"
#include "cloud/Query.h"
#include "cloud/Work.h"
#include "cloud/simulated/Chance.h"
#include "cloud/simulated/People.h"
#include "cloud/simulated/Spans.h"

namespace {

constexpr std::array names{"january", "february", "march",     "april",   "may",      "june",
                           "july",    "august",   "september", "october", "november", "december"};

// They play the month with less zeal than their levels tell, or nobody who plays two levels a day would be
// among the first hundred. Half of them race, which is on two days of seven.
constexpr double zeal = 0.7, racing = 1 + 2 / 7.0;

int PointsOf(const Person& person, std::int64_t start, std::int64_t now) {
  const double won = person.Progress(now) - person.Progress(start);
  return static_cast<int>(zeal * won * (Chance("races " + person.Id()) < 0.5 ? racing : 1)) * Month::pointsALevel;
}

std::string MonthPath(const std::string& month) { return "simulated/month/" + month; }
const Ordered byPoints("simulated/month/*", "points");

// For one's own place: how many real players have how many points. Three digits count, so that there are never many
// such groups.
std::string CrowdOf(const std::string& month) { return "simulated/crowd/" + month; }
int GroupOf(int points) {
  int step = 1;
  while (points / step >= 1000) step *= 10;
  return points / step * step;
}

// Kept for each player and each group: how much there is, on which day that last changed, and how much it was before.
int CountOn(const Work& work, const std::string& path, const char* what, int more) {
  const int today = static_cast<int>(work.now / day);
  nlohmann::json kept = work.tree.Read(path);
  if (kept.is_null()) kept = {{what, 0}, {"day", 0}, {"before", 0}};
  if (kept["day"] != today) kept.update({{"day", today}, {"before", kept[what]}});
  const int sum = kept[what].get<int>() + more;
  kept[what] = sum;
  work.Write({{path, kept}});
  return sum;
}

// Groups that were never counted, from the highest down to those without points. Each is counted whole, so it's right
// from then on, whatever players win before and after.
const DueWork countGroups("month's groups", [](const DueWork::Call& call) {
  constexpr std::size_t atOnce = 5, mostPlayers = 500;  // others wait meanwhile
  int above = call.details;
  const auto note = [&call](int group, std::size_t players) {
    call.Write({{CrowdOf(call.key) + "/" + std::to_string(group), {{"players", players}, {"day", 0}, {"before", 0}}}});
  };
  const nlohmann::json known = call.tree.Read(CrowdOf(call.key));
  std::size_t counted = 0;
  for (std::size_t i = 0; i < atOnce && counted < mostPlayers; ++i) {
    const auto between = [&](int from, const char* most) {
      return Query({{"orderBy", "\"points\""},
                    {"startAt", std::to_string(from)},
                    {"endAt", std::to_string(above - 1)},
                    {"limitToLast", most}});
    };
    const nlohmann::ordered_json best = call.tree.Read(MonthPath(call.key), between(1, "1"));
    const int group = best.empty() ? 0 : GroupOf(best.front()["points"].get<int>());
    // Somebody may have left one before it was counted.
    for (const auto& [name, kept] : known.items())
      if (const int empty = std::stoi(name); empty > group && empty < above) note(empty, 0);
    if (best.empty()) return;
    const std::size_t players = call.tree.CountChosen(MonthPath(call.key), between(group, "100000000"));
    note(group, players);
    counted += players;
    above = group;
  }
  countGroups.Plan(call, call.key, call.now, above);
});

// Both now and at the last midnight.
std::array<int, 2> NowAndBefore(const nlohmann::json& kept, const char* what, std::int64_t time) {
  return {kept[what], kept["day"] == time / day ? kept["before"] : kept[what]};
}

const Ordered byEnd("tournament/settings", "endDate");

// Whether a tournament runs whose room the player has entered.
bool IsRacing(const Work& work, const std::string& player) {
  const Query notOver({{"orderBy", "\"endDate\""}, {"startAt", std::to_string(work.now)}});
  const nlohmann::ordered_json settings = work.tree.Read("tournament/settings", notOver);
  for (const auto& [id, setting] : settings.items()) {
    const nlohmann::json room = work.tree.Read("tournament/" + id + "/players/" + player + "/room");
    if (room.is_string() && room != "" && setting["startDate"] <= work.now) return true;
  }
  return false;
}

// Points by player, and players by group.
using Points = std::vector<std::pair<int, std::string>>;
using Groups = std::map<int, int, std::greater<>>;

// The places of some; equal ones always stand in the same order.
std::map<std::string, int> PlacesOf(Points some, const Groups& groups) {
  std::ranges::sort(some, std::greater());
  std::map<std::string, int> places;
  int before = 0, inGroup = 0;
  auto group = groups.begin();
  for (const auto& [points, player] : some) {
    for (; group != groups.end() && group->first > GroupOf(points); ++group) before += group->second, inGroup = 0;
    places[player] = before + ++inGroup;
  }
  return places;
}

}  // namespace

Month Month::At(std::int64_t time) {
  const std::chrono::year_month_day date(
      std::chrono::floor<std::chrono::days>(std::chrono::sys_time(std::chrono::milliseconds(time))));
  return Month(static_cast<int>(date.year()) * 12 + static_cast<int>(static_cast<unsigned>(date.month())) - 1);
}

std::optional<Month> Month::Find(const std::string& id) {
  const std::size_t line = id.find('_');
  const auto name = std::find(names.begin(), names.end(), id.substr(0, line));
  int year = 0;
  if (line == id.npos || name == names.end()) return {};
  std::from_chars(id.data() + line + 1, id.data() + id.size(), year);
  const Month month(year * 12 + static_cast<int>(name - names.begin()));
  return year > 1970 && month.Id() == id ? std::optional(month) : std::nullopt;
}

std::string Month::Id() const {
  return names[static_cast<std::size_t>(index % 12)] + ("_" + std::to_string(index / 12));
}

std::int64_t Month::Start() const {
  using namespace std::chrono;
  const sys_days first = year(index / 12) / month(static_cast<unsigned>(index % 12 + 1)) / 1;
  return duration_cast<milliseconds>(first.time_since_epoch()).count();
}

std::int64_t Month::End() const { return After().Start() - 1; }

void Month::Count(const Work& work, const std::string& player, int won) {
  const std::string month = At(work.now).Id();
  const int gain = won * pointsALevel * (IsRacing(work, player) ? 2 : 1),
            points = CountOn(work, MonthPath(month) + "/" + player, "points", gain);
  const auto count = [&](int group, int more) {
    if (group > 0) CountOn(work, CrowdOf(month) + "/" + std::to_string(group), "players", more);
  };
  if (GroupOf(points - gain) == GroupOf(points)) return;
  count(GroupOf(points - gain), -1);
  count(GroupOf(points), 1);
}

void Month::CountGroups(const Work& work) const {
  if (!work.tree.Has(CrowdOf(Id()))) countGroups.Plan(work, Id(), work.now, INT_MAX);
}

std::vector<Month::Place> Month::Standings(const Tree& tree, std::int64_t now, std::size_t count,
                                           const std::string& player) const {
  const std::int64_t start = Start(), time = std::min(now, End()), midnight = std::max(time / day * day, start);
  std::array<Points, 2> points;  // now, and at midnight
  std::array<Groups, 2> groups;
  for (const Person& person : People::Between(start, time))
    for (const int i : {0, 1})
      if (const int own = PointsOf(person, start, i == 0 ? time : midnight); own > 0) {
        points[i].emplace_back(own, person.Id());
        ++groups[i][GroupOf(own)];
      }
  const nlohmann::json realGroups = tree.Read(CrowdOf(Id()));
  for (const auto& [group, kept] : realGroups.items())
    for (const int i : {0, 1}) groups[i][std::stoi(group)] += NowAndBefore(kept, "players", time)[i];

  nlohmann::json real = tree.Read(MonthPath(Id()), Query::Last("points", count));
  if (const nlohmann::json own = tree.Read(MonthPath(Id()) + "/" + player); own.is_object()) real[player] = own;
  for (const auto& [id, kept] : real.items())
    for (const int i : {0, 1})
      if (const int own = NowAndBefore(kept, "points", time)[i]; own > 0) points[i].emplace_back(own, id);

  const std::map<std::string, int> places = PlacesOf(points[0], groups[0]),
                                   before = time < start + day ? places : PlacesOf(points[1], groups[1]);
  std::vector<Place> standings;
  std::ranges::sort(points[0], std::greater());
  for (const auto& [own, id] : points[0])
    if (standings.size() < count || id == player) {
      const auto then = before.find(id);
      standings.push_back({id, own, places.at(id), then == before.end() ? -1 : then->second});
    }
  return standings;
}
