/*
 * Asks simulated people and races for their figures directly, and then a cloud with a clock of its
 * own for what players get to see of them. The constant functions near the top put pieces of the
 * tournament code within reach of a request, so that a test can open, enter or finish a room
 * without a whole tournament. Most tests follow one path: join, win or send something, let time
 * pass, and read the tree again. Times are milliseconds and move only when a test moves them, so
 * the order of the steps is part of what is tested. Where chance plays a part, the checks allow a
 * range or take the middle of many tries.
 */
#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>
#include <set>

#include "Newcomer.h"
#include "cloud/FunctionResult.h"
#include "cloud/Mailbox.h"
#include "cloud/Schedule.h"
#include "cloud/simulated/People.h"
#include "cloud/simulated/Race.h"
#include "cloud/simulated/Races.h"

namespace {

// In milliseconds, 24 * 60 * 60 * 1000, so that now / day is the number of the day and day / 24 an
// hour.
constexpr std::int64_t day = 86'400'000;

// Works on a copy, since nth_element reorders what it's given. Of an even number it returns the
// upper of the two in the middle: of 80 values the one at index 40. There must be at least one
// value.
int Middle(std::vector<int> values) {
  std::nth_element(values.begin(), values.begin() + static_cast<std::ptrdiff_t>(values.size() / 2), values.end());
  return values[values.size() / 2];
}

// What a tournament does with a room.
const std::string room = "tournament/cup/rooms/Gold/roomIds/a1|Gold";
// A string as argument names another room to open; with anything else it's the one above. The race
// ends two days after the call, which is what the tests below wait for.
const Function open("test-open", [](const Function::Call& call) -> Function::Result {
  call.Write(Races::Open(call.tree, call.arguments.is_string() ? call.arguments.get<std::string>() : room, call.caller,
                         {"Gold", "destroy_tile_any", call.now + 2 * day}, call.now));
  return {};
});
// Writes the progress just as the caller claims it, so that the tests see what the cloud makes of
// a claim that is too high.
const Function enter("test-enter", [](const Function::Call& call) -> Function::Result {
  call.Write({{room + "/players/" + call.caller, {{"progress", call.arguments}}}});
  return {};
});
// With a single room on offer, the answer is true if the caller may come in and false if FindPlace
// settles on anything else.
const Function takes("test-takes", [](const Function::Call& call) -> Function::Result {
  return {.data = Races::FindPlace(call, {room}, call.caller, call.sender) == room};
});
// A player who has won so many levels since yesterday.
const Function wins("test-wins", [](const Function::Call& call) -> Function::Result {
  // The inner pair makes this an object with one member: the number of today as key, and the
  // levels as its value.
  const nlohmann::json days{{std::to_string(call.now / day), call.arguments}};
  call.Write({{"simulated/wins/" + call.caller,
               {{"since", call.now - day}, {"last", call.now}, {"levels", call.arguments}, {"days", days}}}});
  return {};
});
const Function finish("test-finish", [](const Function::Call& call) -> Function::Result {
  // Finish works out the changes from the tree, and nothing is final until they are written here.
  call.Write(Races::Finish(call.tree, room));
  return {};
});

}  // namespace

// --- People

TEST_CASE("For years there are people of all levels, no two of one name") {
  // Ten dates, 400 days apart, so that the people of one round have largely made way for others by
  // the next.
  for (std::int64_t now = 20'000 * day; now < 24'000 * day; now += 400 * day) {
    std::vector<int> levels;
    // Sets drop what comes twice, so a size equal to the number of seats shows that no two people
    // share a name or an id.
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
    // The middle and the best are checked together: half of them have to be within reach of an
    // ordinary player, while somebody is far ahead.
    CHECK(Middle(levels) >= 90);
    CHECK(Middle(levels) <= 160);
    CHECK(*std::max_element(levels.begin(), levels.end()) > 600);
  }
  // Ids that look nearly right: a first number of 200, no second number, a leading zero, a
  // negative number, and a player's name. Find has to turn them down instead of making up a
  // person.
  for (const char* id : {"neighbour-200-1", "neighbour-7", "neighbour-07-1", "neighbour-1--1", "mira"})
    CHECK_MESSAGE(!Person::Find(id), id);
}

TEST_CASE("People go on with the clock, and who has left stays as they were") {
  // The same Person objects are asked about later and later times, so whatever changes must come
  // from the time handed in.
  for (const Person& person : People::At(20'800 * day)) {
    std::vector<int> medals(3);
    int levels = 0;
    for (std::int64_t now = 20'800 * day; now < 22'000 * day; now += 10 * day) {
      // exchange hands back the levels of the round before while it stores the new ones; the first
      // round compares with 0.
      CHECK(person.Levels(now) >= std::exchange(levels, person.Levels(now)));
      const std::vector<int> then = std::exchange(medals, person.Medals(now));
      // Medals are compared kind by kind, as a sum could hide that one kind has fallen while
      // another rose.
      for (std::size_t i = 0; i < medals.size(); ++i) CHECK(medals[i] >= then[i]);
    }
    // Whoever was there on day 20'800 has to be gone by day 22'000, so 8'000 days more may change
    // neither the last visit nor the levels.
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
  // A path may lead on into a person's record, down to a single entry, as it may for a player.
  CHECK(desk.Ask("mira", "GET", path + "/c/0.json") == true);
  // What a person's record doesn't have is null, and so is the whole record of somebody who
  // doesn't exist.
  CHECK(desk.Ask("mira", "GET", path + "/x/y.json") == nullptr);
  CHECK(desk.Ask("mira", "GET", "/tree/users/neighbour-200-1/public.json") == nullptr);
  // The clock stands still over the restart, so the record has to come back exactly as it was.
  desk.Open();
  CHECK(desk.Ask("mira", "GET", path + ".json") == before);

  // Two strings make an array here, not an object. The second is nobody's id and has to be left
  // out of the answer, hence the size of 1.
  const std::string ids = nlohmann::json{person.Id(), "x"}.dump();
  const nlohmann::json friends = desk.Ask("mira", "POST", "/functions/GetAndUpdateFriendsData", ids)["data"];
  CHECK(friends.size() == 1);
  CHECK(friends[person.Id()]["a"] == before["a"]);
  // Only levels beyond 500 count here, and they come as text: 620 levels give "120", and 80 give
  // "0".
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
          // The exponent turns 0, 1 and 2 into half, usual and double play. With 20 levels worth
          // 17 each that is 170, 340 and 680 points.
          const int own = static_cast<int>(std::lround(worth * levels * std::pow(2, effort) / 2));
          std::vector<int> places;
          // The seed is the name of the race, and each name gives other rivals' scores. One race
          // may turn out odd, so the middle of 80 is judged.
          for (int seed = 0; seed < 80; ++seed) {
            const Race race{std::to_string(seed),        each.league, statistic,
                            static_cast<double>(levels), 0,           46 * day / 24};
            // Rivals with equal points share a place, so only different scores count: with 900,
            // 900 and 700 ahead of 680 the place is 3, not 4.
            std::set<int> better;
            for (int rival = 0; rival < Race::rivals; ++rival)
              if (const int points = race.Points(rival, race.end); points > own) better.insert(points);
            places.push_back(1 + static_cast<int>(better.size()));
          }
          // Three places either way are allowed: usual play in Gold may end anywhere from 7 to 13.
          CHECK(std::abs(Middle(places) - each.places[effort]) <= 3);
        }
}

TEST_CASE("A race of which only a part is left, since it's being forgotten, is none") {
  nlohmann::json kept = Race{"a1|Gold", "Gold", "destroy_tile_red", 20, 0, 2 * day}.Write();
  REQUIRE(Race::Read(kept, "a1|Gold"));
  // Nothing is put back, so the record gets shorter with each round. The first lacks only its end,
  // the last lacks all five members.
  for (const std::string member : {"end", "league", "levels", "opened", "statistic"}) {
    kept.erase(member);
    CHECK_FALSE(Race::Read(kept, "a1|Gold"));
  }
}

TEST_CASE("Rivals never lose points, play at night hardly ever, and not at all in the last two minutes") {
  // Opens at time 0 and lasts 46 hours, so a time in this test is also the time since the opening.
  const Race race{"a1|Gold", "Gold", "destroy_tile_red", 20, 0, 46 * day / 24};
  int evening = 0, night = 0;
  for (int rival = 0; rival < Race::rivals; ++rival) {
    for (std::int64_t now = 0; now < race.end; now += 60'000)
      CHECK(race.Points(rival, now) <= race.Points(rival, now + 60'000));
    // Equal points two minutes before the end and a day after it show that nothing is added in
    // between, nor once the race is over.
    CHECK(race.Points(rival, race.end - 120'000) == race.Points(rival, race.end + day));
    // Both spans last two hours, the first from hour 0 and the other from hour 11, so their gains
    // can be compared. They are summed over all rivals, as a single one may gain nothing in
    // either.
    evening += race.Points(rival, day / 12) - race.Points(rival, 0);
    night += race.Points(rival, 13 * day / 24) - race.Points(rival, 11 * day / 24);
  }
  CHECK(evening > 5 * night);
}

TEST_CASE("A room is shared by players who come early and play alike, and ends with final places") {
  Newcomer desk;
  // Ten levels make mira a busy player, and it's with her that others are compared when they ask
  // for a place.
  desk.Win(10);
  const std::string theo = desk.Join("theo");
  const auto play = [&](const char* levels) {
    desk.Ask("theo", "PUT", "/tree/users/" + theo + "/public/b.json", levels);
  };
  const auto takes = [&](const char* who = "theo") {
    return desk.Ask(who, "POST", "/functions/test-takes")["data"] == true;
  };
  const auto players = [&] { return desk.Ask("mira", "GET", "/tree/" + room + "/players.json"); };

  desk.Ask("mira", "POST", "/functions/test-open");
  desk.Ask("mira", "POST", "/functions/test-enter", "0");
  const nlohmann::json begun = players();
  CHECK(begun.size() == Race::places);
  // Any row but mira's own will do as a rival. The keys are sorted, so if hers is the first, the
  // second is taken.
  const std::string rival = begun.begin().key() == desk.id ? std::next(begun.begin()).key() : begun.begin().key();
  CHECK(desk.Ask("mira", "GET", "/tree/users/" + rival + "/public/l.json") == "Gold");
  play("0");
  // Theo has won nothing yet, which is too far from mira's ten levels. After nine levels in half
  // an hour he is let in.
  CHECK(!takes());
  desk.now += 1'800'000;
  play("9");
  CHECK(takes());
  desk.Ask("theo", "POST", "/functions/test-enter", "100000");
  // The room was full with mira and her rivals, so a rival has to give way to each real player who
  // enters.
  CHECK(players().size() == Race::places);
  CHECK(players()[theo]["progress"] < 10'000);  // nine levels bring nobody more
  const std::string guest = desk.Join("guest");
  desk.Ask("guest", "POST", "/functions/test-enter", "100000");
  // The guest claims as much as Theo but has won no level, so nothing of it counts.
  CHECK(players()[guest]["progress"] == 0);
  // Rivals have to appear alike whether the whole room is read or only its players.
  CHECK(desk.Ask("mira", "GET", "/tree/" + room + ".json")["players"] == players());

  desk.Pass(2 * day);
  // The race has ended by now, so not even the player who opened the room would be given a place.
  CHECK(!takes("mira"));
  const nlohmann::json before = players();
  desk.Ask("mira", "POST", "/functions/test-finish");
  // A day more gives rivals the chance to go on, which would show in the comparison with the rows
  // kept before.
  desk.Pass(day);
  nlohmann::json ended = players();
  CHECK(ended[theo]["rank"] == 1);
  // Mira and the guest both have 0 points and both get the last rank: players who are level share
  // the lower place, not the higher one.
  CHECK(ended[guest]["rank"] == Race::places);
  CHECK(ended[desk.id]["rank"] == Race::places);
  CHECK(desk.Ask("mira", "GET", "/tree/tournament/cup/players/" + desk.id + "/rank.json") == Race::places);
  // Points that come later change nothing, and what comes with them counts.
  desk.Renew("theo");
  const std::string late = "/players/" + theo + "/progress";
  // One request carries both late points and a new level. It mustn't fail as a whole, or the game
  // would lose the level along with the points.
  CHECK(desk.Ask("theo", "PATCH", "/tree/.json",
                 nlohmann::json{{room + late, INT32_MAX}, {"users/" + theo + "/public/b", 10}}.dump())
            .is_object());
  CHECK(desk.Ask("theo", "GET", "/tree/users/" + theo + "/public/b.json") == 10);
  CHECK(players() == ended);
  // Without the ranks the rows have to be those from before the finish: it adds ranks and touches
  // no points.
  for (nlohmann::json& row : ended) row.erase("rank");
  CHECK(ended == before);
}

TEST_CASE("In each race the same neighbours end in another order") {
  // Each call starts a new cloud and opens a room of the same name, so the tournament's name is
  // the only difference between the two.
  const auto best = [](const char* tournament) {
    Newcomer desk;
    const std::string path = std::string("tournament/") + tournament + "/rooms/Gold/roomIds/r1|Gold";
    desk.Ask("mira", "POST", "/functions/test-open", nlohmann::json(path).dump());
    desk.Pass(day);
    std::vector<std::pair<int, std::string>> order;
    const nlohmann::json players = desk.Ask("mira", "GET", "/tree/" + path + "/players.json");
    // Points are negated so that an ascending sort puts the best first; those with equal points
    // are ordered by id.
    for (const auto& [id, row] : players.items()) order.emplace_back(-row["progress"].get<int>(), id);
    std::ranges::sort(order);
    return order;
  };
  const auto one = best("cup"), other = best("vase");
  REQUIRE(one.size() == Race::rivals);
  CHECK(one[0].first != other[0].first);
  int same = 0;
  for (std::size_t i = 0; i < 10; ++i) same += one[i].second == other[i].second;
  // Some neighbours may keep their place by chance, but of the first ten at most three.
  CHECK(same < 4);
}

TEST_CASE("Of one address only a few get into the same room of a race") {
  Newcomer desk;
  desk.Ask("mira", "POST", "/functions/test-open");
  int places = 0;
  // Joins anew each time from the given address and counts how often the room would take the
  // guest. Mira has won nothing here, so a guest without levels plays alike and only the address
  // can stand in the way.
  const auto come = [&](const char* address) {
    desk.sender = address;
    desk.Join("guest");
    places += desk.Ask("guest", "POST", "/functions/test-takes")["data"] == true;
  };
  for (int i = 0; i < 20; ++i) come("10.0.0.9");
  // Of twenty from one address five get a place. Another address has its own count, so the next
  // one makes six.
  CHECK(places == 5);
  come("10.0.0.8");
  CHECK(places == 6);
}

// --- A clock that was wrong

// It may be put right while the cloud runs, or before it starts.
TEST_CASE("What was noted by a clock that was ahead binds nobody once it's right") {
  for (const bool restarts : {false, true}) {
    CAPTURE(restarts);
    Newcomer desk;
    const std::int64_t start = desk.now;
    // Puts the clock to any time, also backwards. The two short passes let the cloud work at the
    // new time before it's asked anything.
    const auto turn = [&](std::int64_t time) {
      desk.now = time;
      if (restarts) desk.Open();
      desk.Pass(0);
      desk.Pass(20);
    };
    // Joins the small race that runs by the present clock and returns its path with a slash at the
    // end. As it goes by desk.now, it finds another race after the clock was turned.
    const auto join = [&] {
      std::string running;
      const nlohmann::json settings = desk.Ask("mira", "GET", "/tree/tournament/settings.json");
      for (const auto& [id, race] : settings.items())
        if (id.starts_with("mini") && race["startDate"] <= desk.now && race["endDate"] > desk.now) running = id;
      desk.Ask("mira", "POST", "/functions/JoinTournamentV3", nlohmann::json{{"tournament", running}}.dump());
      return "tournament/" + running + "/";
    };
    const std::string race = join();
    const auto entry = [&] { return desk.Ask("mira", "GET", "/tree/" + race + "players/" + desk.id + ".json"); };
    desk.Win(3);
    // Hides the room named at the top of the file. The path is read now because the same room has
    // to be found again after the clock has gone forth and back.
    const std::string room = race + "rooms/Wooden/roomIds/" + entry()["room"].get<std::string>() + "/players";

    // Three days ahead the race seems over and gets its ranks; what is joined then and met at
    // sixty days belongs to a time that hasn't come.
    turn(start + 3 * day);
    CHECK(entry()["rank"] > 0);
    const std::string later = join();
    turn(start + 60 * day);
    desk.Win(3);
    const std::string person = desk.Social()["e"].items().begin().key();
    turn(start + day / 24);

    // One hour after the start the race is under way again, so the rank is taken back to -1 and
    // the rivals have lost theirs.
    CHECK(entry()["rank"] == -1);
    const nlohmann::json rivals = desk.Ask("mira", "GET", "/tree/" + room + ".json");
    CHECK(rivals.size() == Race::places);
    for (const nlohmann::json& rival : rivals) CHECK_FALSE(rival.contains("rank"));
    desk.Win(5);
    desk.Ask("mira", "PUT", "/tree/" + room + "/" + desk.id + "/progress.json", "800");
    CHECK(desk.Ask("mira", "GET", "/tree/" + room + "/" + desk.id + "/progress.json") == 800);
    // This neighbour came when the clock was sixty days ahead, and still has to answer within the
    // hour by the right one.
    desk.Send(person, Mailbox::Request);
    desk.Pass(day / 24);
    CHECK(desk.Mails(Mailbox::Heart) == 1);
    CHECK(desk.Ask("mira", "GET", "/tree/" + later + "players.json") == nullptr);
    // Now the race ends in earnest, and has to be ranked a second time.
    desk.Pass(5 * day);
    CHECK(entry()["rank"] > 0);
    CHECK(desk.Mails(Mailbox::Request) > 0);
  }
}

// --- Friends, hearts and letters

TEST_CASE("With the first level won three neighbours come, with a letter and a present") {
  Newcomer desk;
  CHECK(desk.Social().is_null());
  const std::string theo = desk.Join("theo");  // who has invited this player
  desk.Ask("theo", "PUT", "/tree/users/" + theo + "/public/a.json", "\"Theo\"");
  desk.Ask("mira", "POST", "/functions/UpdateFriends", R"({"inviteId":")" + theo + "\"}");
  desk.Win();
  const nlohmann::json social = desk.Social();
  // Three neighbours and Theo, whose invitation was followed before the first win and mustn't be
  // lost by it.
  CHECK(social["e"].size() == 4);
  CHECK(social["f"] == desk.now);
  CHECK(desk.Mails(Mailbox::Letter) == 1);
  CHECK(desk.Mails(Mailbox::Present) == 1);
  std::set<std::int64_t> dates;
  for (const auto& mail : social["g"]) dates.insert(mail["h"].get<std::int64_t>());
  // Letter and present need different dates, and the later of the two is the one noted for the
  // whole mailbox.
  CHECK(dates.size() == 2);
  CHECK(social["a"] == *dates.rbegin());
  for (const auto& [id, entry] : social["e"].items())
    CHECK(desk.Ask("mira", "GET", "/tree/users/" + id + "/public/a.json") == entry["a"]);
  // Only the first win brings neighbours; the second has to leave the list as it is.
  desk.Win();
  CHECK(desk.Social()["e"] == social["e"]);
}

TEST_CASE("Who is asked for a heart answers soon, and never are more than four waiting") {
  Newcomer desk;
  desk.Win();
  const nlohmann::json friends = desk.Social()["e"];
  for (const auto& [id, entry] : friends.items()) desk.Send(id, Mailbox::Request);
  // Nobody answers within 50 seconds. After 180 in all there is one heart, although all were asked
  // at once.
  desk.Pass(50'000);
  CHECK(desk.Mails(Mailbox::Heart) == 0);
  desk.Pass(130'000);
  CHECK(desk.Mails(Mailbox::Heart) == 1);
  // Asking everybody each hour for 30 hours would bring far more than four hearts if nothing held
  // them back.
  for (int hours = 0; hours < 30; ++hours) {
    for (const auto& [id, entry] : friends.items()) desk.Send(id, Mailbox::Request);
    desk.Pass(3'600'000);
  }
  CHECK(desk.Mails(Mailbox::Heart) == 4);
  const std::string person = friends.begin().key();
  desk.Send("neighbour-3-5", Mailbox::Request);  // nobody whom she knows
  CHECK(desk.Ask("mira", "GET", "/tree/users/" + person + "/public/b.json") > 0);
}

TEST_CASE("Neighbours ask for hearts, too, and mostly give them back; weeks away change little") {
  Newcomer desk;
  desk.Win();
  // Forty days in one step: the requests mustn't pile up for the time away, so two are waiting and
  // not dozens.
  desk.Pass(40 * day);
  CHECK(desk.Mails(Mailbox::Request) == 2);
  int thanked = 0;
  const nlohmann::json friends = desk.Social()["e"];
  for (int i = 0; i < 30; ++i) {
    desk.Send(friends.begin().key(), Mailbox::Heart);
    desk.Pass(day);
    thanked += desk.Mails(Mailbox::Heart);
    // The mailbox is emptied each day, or a heart would be counted again on the next.
    desk.Ask("mira", "DELETE", desk.home + "/social/g.json");
  }
  // Chance decides on each of the 30 hearts, so between 13 and 27 returned ones will do.
  CHECK(thanked > 12);
  CHECK(thanked < 28);
}

TEST_CASE("Neighbours who have left ask for nothing, and others come in their place") {
  Newcomer desk;
  desk.Win();
  const nlohmann::json friends = desk.Social()["e"];
  std::int64_t last = 0;
  for (const auto& [id, entry] : friends.items()) last = std::max(last, Person::Find(id)->Leaves());
  // Pass takes a span, not a date, so the present is subtracted. Four days after the last one has
  // left, nobody should be writing any more.
  desk.Pass(last + 4 * day - desk.now);
  desk.Ask("mira", "DELETE", desk.home + "/social/g.json");
  desk.Pass(30 * day);
  CHECK(desk.Mails(Mailbox::Request) == 0);
  desk.Win();
  // Those who left stay in the list, and a win brings three more beside them.
  CHECK(desk.Social()["e"].size() == friends.size() + 3);
  desk.Pass(10 * day);
  CHECK(desk.Mails(Mailbox::Request) > 0);
}

TEST_CASE("On each day with an invitation somebody new comes, up to twelve") {
  Newcomer desk;
  desk.Win();
  // The link is encoded twice, as it lies within another: invitedby%253D becomes invitedby%3D
  // first and then invitedby=.
  const std::string link =
      "longDynamicLink=" + std::string("https%3A%2F%2Fx%2F%3Flink%3Dstore%3Finvitedby%253D") + desk.id;
  for (std::size_t days = 1; days < 14; ++days) {
    // Three invitations on one day count as one. With the three from the first win there are 4
    // after the first day and 12 after the ninth, and the last four days add nobody.
    for (int i = 0; i < 3; ++i) CHECK(desk.Ask("", "POST", "/v1/shortLinks", link).is_object());
    desk.Pass(day);
    CHECK(desk.Social()["e"].size() == std::min<std::size_t>(3 + days, 12));
  }
  const nlohmann::json friends = desk.Social()["e"];
  int invited = 0;
  // Only who came by an invitation is marked: nine of the twelve, the other three having come with
  // the first win.
  for (const auto& entry : friends) invited += entry.value("l", false);
  CHECK(invited == 9);
}

TEST_CASE("Nobody else comes by an invitation that a real person has followed") {
  Newcomer desk;
  desk.Win();
  const std::string theo = desk.Join("theo");
  desk.Ask("theo", "PUT", "/tree/users/" + theo + "/public/a.json", "\"Theo\"");
  desk.Ask("", "POST", "/v1/shortLinks",
           "longDynamicLink=https%3A%2F%2Fx%2F%3Flink%3Dstore%3Finvitedby%253D" + desk.id);
  // Theo follows the link before the day is over, so he takes the place of the stranger: three
  // neighbours and he make four.
  desk.Ask("theo", "POST", "/functions/UpdateFriends", R"({"inviteId":")" + desk.id + "\"}");
  desk.Pass(day);
  CHECK(desk.Social()["e"].size() == 4);
}

TEST_CASE("Each Friday brings a letter in place of the last") {
  CloudDesk desk;
  desk.Join("mira");
  std::set<std::string> titles;
  for (int week = 0; week < 8; ++week, desk.now += 7 * day) {
    desk.Join("mira");
    const nlohmann::json admin = desk.Ask("mira", "GET", "/tree/content/admin.json");
    // The mails hold one letter each week, so the new one has to replace the old instead of
    // joining it.
    CHECK(admin["mails"].size() == 1);
    std::int64_t newest = 0;
    for (const auto& mail : admin["mails"]) {
      newest = std::max(newest, mail["h"].get<std::int64_t>());
      titles.insert(mail["j"]);
      // Four days after the Monday of its own week is a Friday, whatever day the test starts on.
      CHECK(Schedule::DayOf(mail["h"]) == Schedule::Monday(Schedule::DayOf(mail["h"])) + std::chrono::days(4));
    }
    CHECK(admin["lastUpdateMails"] == newest);
    CHECK(newest <= desk.now);
    CHECK(newest > desk.now - 7 * day);
  }
  CHECK(titles.size() == 8);
}

TEST_CASE("What whoever runs the cloud writes to all stays beside the letters and the monthly news") {
  CloudDesk desk;
  desk.seeds = desk.folder.path + "/seeds.json";
  // Each key is a path in the tree. The announcement is itself JSON within a string, which is why
  // it's parsed once more below.
  Files::Write(desk.seeds, R"({"content/admin/mails/party": {"c": "Ann"},
                               "remoteConfiguration/announcement_v2": "{\"news_party\":{}}"})");
  desk.Open();
  std::set<std::size_t> counts;
  for (int week = 0; week < 5; ++week, desk.now += 7 * day) {
    desk.Join("mira");
    const nlohmann::json mails = desk.Ask("mira", "GET", "/tree/content/admin/mails.json");
    CHECK(mails.size() == 2);
    CHECK(mails["party"]["c"] == "Ann");
    const auto news = nlohmann::json::parse(desk.Ask("", "GET", "/config")["announcement_v2"].get<std::string>());
    CHECK(news.contains("news_party"));
    counts.insert(news.size());
  }
  // Five weeks have to show both: a time with only the party, and one with the monthly news beside
  // it.
  CHECK(counts == std::set<std::size_t>{1, 2});

  // A null in the seeds takes away what an earlier start has written, and leaves the weekly letter
  // alone.
  Files::Write(desk.seeds, R"({"content/admin/mails/party": null})");
  desk.Open();
  desk.Join("mira");
  CHECK(desk.Ask("mira", "GET", "/tree/content/admin/mails.json").size() == 1);
}

TEST_CASE("Quick and slow players who come by turns fill their rooms") {
  CloudDesk desk;
  constexpr int players = 200;
  std::set<std::string> rooms;
  std::string tournament;
  for (int i = 0; i < players; ++i) {
    const std::string who = "player" + std::to_string(i);
    desk.Join(who);
    // Has to come before joining, as rooms are chosen by how much somebody has won. Even numbers
    // are slow with 4 levels, odd ones quick with 100.
    desk.Ask(who, "POST", "/functions/test-wins", i % 2 ? "100" : "4");
    const nlohmann::json settings = desk.Ask(who, "GET", "/tree/tournament/settings.json");
    for (const auto& [id, setting] : settings.items())
      if (id.starts_with("mini") && setting["endDate"] > desk.now) tournament = id;
    const nlohmann::json entry =
        desk.Ask(who, "POST", "/functions/JoinTournamentV3", nlohmann::json{{"tournament", tournament}}.dump());
    rooms.insert(entry["data"]["room"]);
  }
  // As many rooms as 200 players just fill: a room left half empty would make the number larger.
  CHECK(rooms.size() == players / Race::places);

  // Weeks later it's found old, and goes after one more, some at a time, until nothing is left.
  for (const int days : {50, 7}) {
    desk.now += days * day;
    desk.Renew("player0");
  }
  const auto left = [&] { return desk.Ask("player0", "GET", "/tree/tournament/" + tournament + ".json"); };
  // Each step gives the cloud 20 milliseconds more to remove a portion. After a hundred it's given
  // up, so that the test ends even if something stays.
  for (int portions = 100; portions > 0 && left() != nullptr; --portions) desk.now += 20;
  CHECK(left() == nullptr);
}
