#include "cloud/simulated/Month.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <chrono>
#include <nlohmann/json.hpp>

#include "cloud/Work.h"
#include "cloud/simulated/Chance.h"
#include "cloud/simulated/People.h"

namespace {

constexpr std::array names{"january", "february", "march",     "april",   "may",      "june",
                           "july",    "august",   "september", "october", "november", "december"};

constexpr std::int64_t day = 86'400'000;

// They play the month with less zeal than their levels tell, or nobody who plays two levels a day would be
// among the first hundred. Half of them race, which is on two days of seven.
constexpr double zeal = 0.7, racing = 1 + 2 / 7.0;

int PointsOf(const Person& person, std::int64_t start, std::int64_t now) {
  const double won = person.Progress(now) - person.Progress(start);
  return static_cast<int>(zeal * won * (Chance("races " + person.Id()) < 0.5 ? racing : 1)) * Month::pointsALevel;
}

std::string PathOf(const std::string& month) { return "simulated/month/" + month; }

// Whether a tournament runs whose room the player has entered.
bool IsRacing(const Work& work, const std::string& player) {
  const nlohmann::json settings = work.tree.Read("tournament/settings");
  for (const auto& [id, setting] : settings.items()) {
    const nlohmann::json room = work.tree.Read("tournament/" + id + "/players/" + player + "/room");
    if (room.is_string() && room != "" && setting["startDate"] <= work.now && setting["endDate"] >= work.now)
      return true;
  }
  return false;
}

// By points; equal ones always in the same order.
void Sort(std::vector<Month::Place>& places) {
  std::sort(places.begin(), places.end(), [](const Month::Place& a, const Month::Place& b) {
    return a.points != b.points ? a.points > b.points : a.id < b.id;
  });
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

// Kept for each player: what they have, on which day they last got some, and what they had before that day.
void Month::Count(const Work& work, const std::string& player, int won) {
  const std::string path = PathOf(At(work.now).Id()) + "/" + player;
  const int today = static_cast<int>(work.now / day), gain = won * pointsALevel * (IsRacing(work, player) ? 2 : 1);
  nlohmann::json own = work.tree.Read(path);
  if (own.is_null()) own = {{"points", 0}, {"day", 0}, {"before", 0}};
  if (own["day"] != today) own.update({{"day", today}, {"before", own["points"]}});
  own["points"] = own["points"].get<int>() + gain;
  work.Write({{path, own}});
}

std::vector<Month::Place> Month::Standings(const Tree& tree, std::int64_t now) const {
  const std::int64_t start = Start(), time = std::min(now, End()), midnight = std::max(time / day * day, start);
  std::vector<Place> places, then;
  const auto add = [&](const std::string& id, int points, int before) {
    if (points > 0) places.push_back({id, points});
    if (before > 0) then.push_back({id, before});
  };
  for (const Person& person : People::Between(start, time))
    add(person.Id(), PointsOf(person, start, time), PointsOf(person, start, midnight));
  const nlohmann::json players = tree.Read(PathOf(Id()));
  for (const auto& [id, own] : players.items())
    add(id, own["points"], own["day"] == time / day ? own["before"] : own["points"]);

  Sort(places);
  Sort(then);
  std::map<std::string, int> before;
  for (const Place& place : time < start + day ? places : then) before.emplace(place.id, before.size() + 1);
  for (Place& place : places)
    if (const auto found = before.find(place.id); found != before.end()) place.before = found->second;
  return places;
}
