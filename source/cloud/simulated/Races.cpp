/*
 * Fills tournament rooms with simulated rivals around the real players. Open gives the values that
 * start a race. While it is stored, reading a room passes through the Computed `rooms`, which caps
 * the points of real players and adds the rivals' rows; the stored room holds real players alone.
 * FindPlace looks for a running race that suits one more player. Finish turns the computed rows
 * into stored ones with ranks and moves the race to "ended", after which nothing is computed for
 * the room any more; Reopen goes back.
 */
#include "cloud/simulated/Races.h"

#include <algorithm>
#include <map>
#include <nlohmann/json.hpp>
#include <set>
#include <vector>

#include "cloud/Computed.h"
#include "cloud/Shares.h"
#include "cloud/functions/Contests.h"
#include "cloud/simulated/Chance.h"
#include "cloud/simulated/People.h"
#include "cloud/simulated/Race.h"
#include "cloud/simulated/Spans.h"
#include "cloud/simulated/Wins.h"

namespace {

// Keeps the levels of a race above zero too, as PlacesFor divides by them.
constexpr int fewestLevels = 5;  // expected of everybody
constexpr int unlocked = 29;     // levels won by whoever races

std::string RaceOf(const std::string& room) { return room + "/race"; }
std::string EndedOf(const std::string& room) { return room + "/ended"; }
std::string PlayersOf(const std::string& room) { return room + "/players"; }
std::string EntryOf(const std::string& room, const std::string& player) {
  // Room "tournament/a/rooms/b/roomIds/c" leads to "tournament/a/players/" and the id.
  return room.substr(0, room.find("/rooms/")) + "/players/" + player;
}

double Expected(const Tree& tree, const std::string& player, std::int64_t now, std::int64_t end) {
  return std::max<double>(Wins::ADay(tree, player, now) * static_cast<double>(end - now) / day, fewestLevels);
}

// Who stands there, best first. The same people whenever one asks: neighbours who meet in each race, but never in the
// same order.
std::vector<Person> Rivals(const Race& race) {
  // The last part of the path picks the people, the whole path their order. Both are judged at the
  // opening, not now: otherwise rivals would change during the race as seats change hands or
  // somebody reaches 29 levels.
  const std::string neighbours = race.seed.substr(race.seed.rfind('/') + 1);
  std::map<double, Person> order;
  for (const Person& person : People::Some(Race::rivals, neighbours, race.opened,
                                           [&](const Person& each) { return each.Levels(race.opened) >= unlocked; }))
    order.emplace(Chance(race.seed + person.Id()), person);
  std::vector<Person> rivals;
  for (const auto& [ignored, person] : order) rivals.push_back(person);
  return rivals;
}

// Real players take the places of those who would end last.
nlohmann::json Rows(nlohmann::json rows, const Race& race, std::int64_t now) {
  if (!rows.is_object()) rows = nlohmann::json::object();
  const std::vector<Person> people = Rivals(race);
  // With 3 real players, rivals 0 to 46 remain. Their index decides their points, so a new real
  // player removes the last rival and leaves the others as they were.
  const int count = std::min<int>(Race::places - static_cast<int>(rows.size()), static_cast<int>(people.size()));
  for (int i = 0; i < count; ++i)
    rows[people[i].Id()] = {{"progress", race.Points(i, now)},
                            {"playerName", people[i].Name()},
                            {"profileFaceName", people[i].Face()},
                            {"facebookId", ""},
                            {"currentLeague", race.league},
                            {"hasFreeDecor", Contests::HasPaintedHome(people[i].Id())},
                            {"hasJoined", true}};
  return rows;
}

// Players write their points themselves. Those of levels that they haven't won don't count.
void Limit(const Tree& tree, nlohmann::json& rows, const Race& race, std::int64_t start, std::int64_t now) {
  std::vector<std::string> players;
  for (const auto& [id, row] : rows.items())
    if (row.is_object() && row.contains("progress") && row["progress"] > 0) players.push_back(id);
  // Gives the levels in the order of `players`. Those won from the end on are left out.
  const std::vector<int> won = Wins::Between(tree, players, start, std::min(now, race.end - 1));
  for (std::size_t i = 0; i < players.size(); ++i) {
    nlohmann::json& points = rows[players[i]]["progress"];
    // For "destroy_tile_any", 3 levels allow 5 * 98 * (3 + 4) = 3430 points, and no level allows
    // none.
    if (const int most = race.Limit(won[i]); points > most) points = most;
  }
}

std::optional<Race> RaceIn(const Tree& tree, const std::string& room) {
  return Race::Read(tree.ReadStored(RaceOf(room)), room);
}

const Computed rooms("tournament/*/rooms/*/roomIds/*", [](const Computed::Call& call) -> Computed::Result {
  const std::optional<Race> race = RaceIn(call.tree, call.path);
  if (!race) return {};
  const nlohmann::json start = call.tree.Read("tournament/settings/" + call.names[0] + "/startDate");
  nlohmann::json room = call.tree.ReadStored(call.path);
  nlohmann::json& players = room["players"];
  // Has to come before Rows, while the rows are those of real players alone.
  Limit(call.tree, players, *race, start.is_number() ? start.get<std::int64_t>() : race->opened, call.now);
  players = Rows(std::move(players), *race, call.now);
  return room;
});

// For one more real player. A full room says so, since nobody else's row has to be read then.
int PlacesFor(const Work& work, const std::string& room, const std::string& player) {
  const nlohmann::json kept = work.tree.ReadStored(RaceOf(room));
  const std::optional<Race> race = Race::Read(kept, room);
  // New players come in during the first tenth, so a race of five days takes them for twelve
  // hours.
  if (!race || kept.contains("isFull") || work.now - race->opened > (race->end - race->opened) / 10) return 0;
  // Measured from the opening, as the race's own levels were. A race for 12 levels suits players
  // expected to win 8 to 18.
  const double ratio = Expected(work.tree, player, race->opened, race->end) / race->levels;
  if (ratio > 1.5 || ratio < 1 / 1.5) return 0;
  return Race::places - static_cast<int>(work.tree.ReadStored(PlayersOf(room)).size());
}

}  // namespace

// Writes nothing itself: the caller has to store the values. They include the league of each
// rival, so that profiles agree with the race.
Tree::Values Races::Open(const Tree& tree, const std::string& room, const std::string& player, const Terms& terms,
                         std::int64_t now) {
  const Race race{.seed = room,
                  .league = terms.league,
                  .statistic = terms.statistic,
                  .levels = Expected(tree, player, now, terms.end),
                  .opened = now,
                  .end = terms.end};
  Tree::Values values{{RaceOf(room), race.Write()}};
  for (const Person& rival : Rivals(race)) values[People::LeaguePath(rival)] = race.league;
  return values;
}

bool Races::TakePlace(const Work& work, const std::string& room, const std::string& sender) {
  constexpr int most = 5;
  std::string name = "places in " + room;
  std::ranges::replace(name, '/', ' ');
  return Shares::Take(work, sender, name, most, work.tree.ReadStored(RaceOf(room) + "/end"));
}

std::string Races::FindPlace(const Work& work, const std::set<std::string>& rooms, const std::string& player,
                             const std::string& sender) {
  std::set<std::string> races;
  for (const std::string& room : rooms) races.insert(RaceOf(room));
  std::string found;
  work.tree.ForEach(races, [&](const std::string& race) {
    const std::string room = race.substr(0, race.rfind('/'));
    const int places = found.empty() ? PlacesFor(work, room, player) : 0;
    // A place is taken from the sender's share last, so rooms that don't suit use up none. Once
    // one is found, places is 0 for the rest.
    if (places < 1 || !TakePlace(work, room, sender)) return;
    found = room;
    // This player gets the last place. The row itself isn't written here; an empty result means no
    // room.
    if (places == 1) work.Write({{race + "/isFull", true}});
  });
  return found;
}

// Equal points share a rank and the next rank follows without a gap: 30, 20, 20 and 10 give 1, 2,
// 2 and 3. Who has no points gets 50.
std::map<std::string, int> Races::Ranks(const nlohmann::json& players) {
  const auto progress = [](const nlohmann::json& row) {
    const auto found = row.is_object() ? row.find("progress") : row.end();
    return found != row.end() && found->is_number() ? found->get<double>() : 0;
  };
  std::set<double, std::greater<>> points;
  for (const nlohmann::json& row : players) points.insert(progress(row));
  std::map<std::string, int> ranks;
  for (const auto& [id, row] : players.items())
    ranks[id] = progress(row) > 0 ? 1 + static_cast<int>(std::distance(points.begin(), points.find(progress(row))))
                                  : Race::places;
  return ranks;
}

// Needs the race still stored, since `players` comes from the computed room and `real` from the
// stored one; what is in the first alone is a rival.
Tree::Values Races::Finish(const Tree& tree, const std::string& room) {
  nlohmann::json players = tree.Read(PlayersOf(room));
  const nlohmann::json real = tree.ReadStored(PlayersOf(room));
  Tree::Values values{{RaceOf(room), nullptr}, {EndedOf(room), tree.ReadStored(RaceOf(room))}};
  for (const auto& [id, rank] : Ranks(players)) {
    const std::string row = PlayersOf(room) + "/" + id;
    if (!real.contains(id)) {
      (values[row] = players[id])["rank"] = rank;
      continue;
    }
    // Thousands of rooms end at once, so only what changes is written.
    for (const std::string& place : {row, EntryOf(room, id)}) {
      values[place + "/rank"] = rank;
      // They differ where Limit has cut the points.
      if (real[id] != players[id]) values[place + "/progress"] = players[id]["progress"];
    }
  }
  return values;
}

// Does nothing unless Finish has left an ended race. Rivals' rows are removed because `rooms`
// computes them again; if they stayed, they would count as real players and take up places.
Tree::Values Races::Reopen(const Tree& tree, const std::string& room) {
  const nlohmann::json race = tree.ReadStored(EndedOf(room)), players = tree.ReadStored(PlayersOf(room));
  if (race.is_null()) return {};
  Tree::Values values{{RaceOf(room), race}, {EndedOf(room), nullptr}};
  for (const auto& [id, row] : players.items())
    if (Person::Find(id))
      values[PlayersOf(room) + "/" + id] = nullptr;
    else
      values.merge(Tree::Values{{PlayersOf(room) + "/" + id + "/rank", nullptr}, {EntryOf(room, id) + "/rank", -1}});
  return values;
}
