#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>
#include <set>

#include "CloudDesk.h"
#include "cloud/simulated/People.h"
#include "cloud/simulated/Race.h"

namespace {

constexpr std::int64_t day = 86'400'000;

int Middle(std::vector<int> values) {
  std::nth_element(values.begin(), values.begin() + static_cast<std::ptrdiff_t>(values.size() / 2), values.end());
  return values[values.size() / 2];
}

}  // namespace

// --- People

TEST_CASE("For years there are people of all levels, no two of one name") {
  for (std::int64_t now = 20'000 * day; now < 24'000 * day; now += 400 * day) {
    std::vector<int> levels;
    std::set<std::string> names, ids;
    for (const Person& person : People::At(now)) {
      levels.push_back(person.Levels(now));
      names.insert(person.Name());
      ids.insert(person.Id());
      CHECK(person.FirstPlayed() <= now);
      CHECK(person.LastPlayed(now) <= now);
      CHECK(Person::Find(person.Id())->Name() == person.Name());
    }
    CHECK(names.size() == Person::seats);
    CHECK(ids.size() == Person::seats);
    CHECK(Middle(levels) >= 90);
    CHECK(Middle(levels) <= 160);
    CHECK(*std::max_element(levels.begin(), levels.end()) > 600);
  }
  for (const char* id : {"neighbour-200-1", "neighbour-7", "neighbour-07-1", "neighbour-1--1", "mira"})
    CHECK_MESSAGE(!Person::Find(id), id);
}

TEST_CASE("People go on with the clock, and who has left stays as they were") {
  for (const Person& person : People::At(20'800 * day)) {
    std::vector<int> medals(3);
    int levels = 0;
    for (std::int64_t now = 20'800 * day; now < 22'000 * day; now += 10 * day) {
      CHECK(person.Levels(now) >= std::exchange(levels, person.Levels(now)));
      const std::vector<int> then = std::exchange(medals, person.Medals(now));
      for (std::size_t i = 0; i < medals.size(); ++i) CHECK(medals[i] >= then[i]);
    }
    CHECK(person.LastPlayed(22'000 * day) == person.LastPlayed(30'000 * day));
    CHECK(person.Levels(22'000 * day) == person.Levels(30'000 * day));
  }
}

TEST_CASE("The tree answers for simulated people as for players") {
  CloudDesk desk;
  desk.Join("mira");
  const Person person = People::At(desk.now)[7];
  const std::string path = "/tree/users/" + person.Id() + "/public";
  const nlohmann::json before = desk.Ask("mira", "GET", path + ".json");
  CHECK(before["a"] == person.Name());
  CHECK(desk.Ask("mira", "GET", path + "/a.json") == before["a"]);
  CHECK(desk.Ask("mira", "GET", path + "/c/0.json") == true);
  CHECK(desk.Ask("mira", "GET", path + "/x/y.json") == nullptr);
  CHECK(desk.Ask("mira", "GET", "/tree/users/neighbour-200-1/public.json") == nullptr);
  desk.Open();
  CHECK(desk.Ask("mira", "GET", path + ".json") == before);

  const std::string ids = nlohmann::json{person.Id(), "x"}.dump();
  const nlohmann::json friends = desk.Ask("mira", "POST", "/functions/GetAndUpdateFriendsData", ids)["data"];
  CHECK(friends.size() == 1);
  CHECK(friends[person.Id()]["a"] == before["a"]);
  CHECK(friends[person.Id()]["i"] == std::to_string(std::max(person.Levels(desk.now) - 500, 0)));
  CHECK(friends[person.Id()]["j"] == "1.0.0");
}

// --- Races

TEST_CASE("Who plays as usual ends near the top, whatever that is") {
  struct Case {
    const char* league;
    std::array<int, 3> places;  // for half, usual and double play
  };
  for (const Case& each : {Case{"Wooden", {14, 4, 1}}, Case{"Gold", {20, 10, 1}}, Case{"Sapphire", {24, 14, 5}}})
    for (const int levels : {5, 20, 60})
      for (const auto& [statistic, worth] : {std::pair("destroy_tile_red", 17), std::pair("earn_points", 100)})
        for (std::size_t effort = 0; effort < 3; ++effort) {
          const int own = static_cast<int>(std::lround(worth * levels * std::pow(2, effort) / 2));
          std::vector<int> places;
          for (int seed = 0; seed < 80; ++seed) {
            const Race race{std::to_string(seed), each.league, statistic, static_cast<double>(levels), 0, 46 * day / 24};
            std::set<int> better;
            for (int rival = 0; rival < Race::rivals; ++rival)
              if (const int points = race.Points(rival, race.end); points > own) better.insert(points);
            places.push_back(1 + static_cast<int>(better.size()));
          }
          CHECK(std::abs(Middle(places) - each.places[effort]) <= 3);
        }
}

TEST_CASE("Rivals never lose points, play at night hardly ever, and not at all in the last two minutes") {
  const Race race{"a1|Gold", "Gold", "destroy_tile_red", 20, 0, 46 * day / 24};
  int evening = 0, night = 0;
  for (int rival = 0; rival < Race::rivals; ++rival) {
    for (std::int64_t now = 0; now < race.end; now += 60'000)
      CHECK(race.Points(rival, now) <= race.Points(rival, now + 60'000));
    CHECK(race.Points(rival, race.end - 120'000) == race.Points(rival, race.end + day));
    evening += race.Points(rival, day / 12) - race.Points(rival, 0);
    night += race.Points(rival, 13 * day / 24) - race.Points(rival, 11 * day / 24);
  }
  CHECK(evening > 5 * night);
}
