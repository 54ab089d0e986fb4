/*
 * Answers for simulated players as if the tree held records of them, and draws them for whatever
 * needs company. The Computed values turn the id in a path into a Person and work out its state at
 * the time of the call; for ids of real players their result is empty. At lists people by seat,
 * Between extends that list into the past, and Some picks from the seats by chance.
 */
#include "cloud/simulated/People.h"

#include <algorithm>
#include <nlohmann/json.hpp>

#include "cloud/Computed.h"
#include "cloud/Tree.h"
#include "cloud/functions/Contests.h"
#include "cloud/functions/Teams.h"
#include "cloud/simulated/Chance.h"

namespace {

constexpr int rooms = 4;

// As in the public part of a player's record.
nlohmann::json Profile(const Computed::Call& call, const Person& person) {
  const std::int64_t now = call.now;
  const int room = person.Room(now);
  // Levels beyond 500 are left to challengeLevel: 620 won show as 500 here and as 120 there.
  nlohmann::json profile{{"a", person.Name()},          {"b", std::min(person.Levels(now), Person::lastLevel)},
                         {"d", person.LastPlayed(now)}, {"e", room},
                         {"i", person.Country()},       {"fd", Contests::HasPaintedHome(person.Id())},
                         {"m", person.FirstPlayed()},   {"n", person.Medals(now)},
                         {"o", person.Face()}};
  // Room 1 gives true, true, false, false.
  if (call.Wants("c"))
    for (int i = 0; i < rooms; ++i) profile["c"].push_back(i <= room);
  // These have to be looked up.
  if (call.Wants("l")) profile["l"] = People::League(call.tree, person);
  if (call.Wants("t")) profile["t"] = Teams::Of(call.tree, person.Id());
  return profile;
}

const Computed profile("users/*/public", [](const Computed::Call& call) -> Computed::Result {
  const auto person = Person::Find(call.names[0]);
  if (!person) return {};
  return Profile(call, *person);
});

const Computed challengeLevel("users/*/private/ap", [](const Computed::Call& call) -> Computed::Result {
  const auto person = Person::Find(call.names[0]);
  if (!person) return {};
  return std::max(person->Levels(call.now) - Person::lastLevel, 0);
});

// They always have the newest game.
const Computed version("users/*/private/d", [](const Computed::Call& call) -> Computed::Result {
  if (!Person::Find(call.names[0])) return {};
  return call.tree.Read("remoteConfiguration/current_version");
});

}  // namespace

std::vector<Person> People::At(std::int64_t now) {
  std::vector<Person> people;
  for (int seat = 0; seat < Person::seats; ++seat) people.push_back(Person::In(seat, now));
  return people;
}

// Walks each seat back until somebody had come by `from`. If people came on days 90, 110 and 140,
// then from day 100 until 150 gives the one of 140, and behind the first 200 those of 110 and 90.
std::vector<Person> People::Between(std::int64_t from, std::int64_t until) {
  std::vector<Person> people = At(until);
  for (int seat = 0; seat < Person::seats; ++seat)
    for (Person person = people[static_cast<std::size_t>(seat)]; person.FirstPlayed() > from;)
      people.push_back(person = person.Before());
  return people;
}

// Chance ranks seats, not persons, so a successor who fits inherits the rank, and a smaller count
// gives the front of the same order. The result is in that order, not by seats.
std::vector<Person> People::Some(std::size_t count, const std::string& reason, std::int64_t now,
                                 const std::function<bool(const Person&)>& fits) {
  std::vector<std::pair<double, int>> order;
  for (int seat = 0; seat < Person::seats; ++seat)
    if (fits(Person::In(seat, now))) order.emplace_back(Chance(reason, seat), seat);
  std::sort(order.begin(), order.end());
  if (order.size() > count) order.resize(count);
  std::vector<Person> some;
  for (const auto& [ignored, seat] : order) some.push_back(Person::In(seat, now));
  return some;
}

std::string People::LeaguePath(const Person& person) { return "simulated/league/" + person.Id(); }

std::string People::League(const Tree& tree, const Person& person) {
  const nlohmann::json league = tree.Read(LeaguePath(person));
  return league.is_string() ? league.get<std::string>() : "Wooden";
}
