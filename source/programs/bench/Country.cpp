/*
 * Fills a cloud with made-up players and measures how long requests take while it works. The bench
 * functions run inside the cloud, where they can write its tree and agenda directly, and a Visitor
 * calls them over the same line that players use. Settle must come first, since the others measure
 * what it wrote. Play then sets all races to end at one moment, lets eight threads of visitors
 * live through it, and sorts the waits they gathered.
 */
#include "Country.h"

#include <algorithm>
#include <atomic>
#include <chrono>
#include <memory>
#include <mutex>
#include <stdexcept>
#include <thread>
#include <vector>

#include "CloudLine.h"
#include "cloud/Agenda.h"
#include "cloud/CloudServer.h"
#include "cloud/EachDay.h"
#include "cloud/FunctionResult.h"
#include "cloud/Request.h"
#include "cloud/SearchKey.h"
#include "cloud/functions/Contests.h"
#include "cloud/simulated/Month.h"
#include "cloud/simulated/Races.h"
#include "engine/Files.h"
#include "engine/Vault.h"

using nlohmann::json;

namespace {

// A team thus has 40 / 4 = 10 members; the divisions below need this to come out even.
constexpr int playersARoom = 40, teamsARoom = 4;
constexpr std::int64_t day = 86'400'000;

// --- Who lives there

// Long and by chance, as real ones.
std::string IdOf(const char* kind, int number) { return Vault::Sha256(kind + std::to_string(number)).substr(0, 32); }

// The start belongs to the race, the end doesn't, so a race ending right now is no longer found.
std::string RunningRace(const Work& work) {
  const json settings = work.tree.Read("tournament/settings");
  for (const auto& [id, setting] : settings.items())
    if (setting["startDate"] <= work.now && setting["endDate"] > work.now) return id;
  throw std::runtime_error("nobody races today");
}

// The same path serves as the place of the room's data and, behind "tournament room/", as the name
// of its work in the agenda, so both must be built here.
std::string RoomOf(const std::string& race, int number) {
  return "tournament/" + race + "/rooms/Silver/roomIds/r" + std::to_string(number) + "|Silver";
}

// Without a winner this is an empty JSON string and not null, so that reading it as text still
// works.
std::string ContestOf(const Work& work) {
  const auto winner = Contests::LastWinner(work.tree, work.now);
  return winner ? (*winner)["votingId"] : json("");
}

// One room of the race, with all that its players have elsewhere.
const Function settle("bench-settle", [](const Function::Call& call) -> Function::Result {
  const int number = call.arguments["room"];
  const std::string race = call.arguments["race"], contest = call.arguments["contest"], room = RoomOf(race, number),
                    month = "simulated/month/" + Month::At(call.now).Id() + "/";
  Tree::Values values;
  for (int i = 0; i < playersARoom; ++i) {
    // Spreads levels from 1 to 300, with low ones far more common. Seat 100 gives 700 % 300 = 100,
    // halved because 100 % 9 is 1, plus 1: level 51.
    const int seat = number * playersARoom + i, levels = 1 + seat * 7 % 300 / (1 + seat % 9);
    const std::string player = IdOf("player", seat), name = "Player " + std::to_string(seat),
                      team = IdOf("team", seat / (playersARoom / teamsARoom));
    values["users/" + player + "/public"] = {{"a", name}, {"b", levels}, {"o", "animal1_face"}, {"t", team}};
    values[month + player] = {{"points", levels * 10}, {"day", call.now / day}, {"before", levels * 5}};
    json row{{"progress", levels * 90},  {"currentLeague", "Silver"}, {"hasJoined", true},
             {"hasFreeDecor", false},    {"playerName", name},        {"facebookId", ""},
             {"profileFaceName", "face"}};
    values[room + "/players/" + player] = row;
    // The room's copy is stored by now, so only the player's own copy gets the room and the rank.
    // For room 3 the text after the last slash is "r3|Silver".
    row.update({{"room", room.substr(room.rfind('/') + 1)}, {"rank", -1}});
    values["tournament/" + race + "/players/" + player] = row;
    values["team/members/" + team + "/" + player] = {{"joinedSince", call.now - seat}};
    values["team/players/" + player + "/teamId"] = team;
    // Every tenth player has judged, with a value from 1 to 4.9: seat 250 gives 1 + 250 / 100.0 =
    // 3.5.
    if (seat % 10 == 0) values["contests/judged/" + contest + "/" + player] = 1 + seat % 400 / 100.0;
    // The first of each ten seats leads the team and writes its record, once: seat 120 does so for
    // team 12, which seats 120 to 129 join.
    if (seat % (playersARoom / teamsARoom) == 0)
      values["team/info/" + team] = {{"name", name},
                                     {"sn", SearchKey(name)},
                                     {"badge", "badge_1"},
                                     {"required_level", levels},
                                     {"open", true},
                                     {"leader", player},
                                     {"memberCount", playersARoom / teamsARoom},
                                     {"ap", seat % 1000}};
  }
  values.merge(Races::Open(call.tree, room, IdOf("player", number * playersARoom),
                           {"Silver", "destroy_tile_any", call.now + day}, call.now));
  call.Write(values);
  return {};
});

// Asks inside the cloud, where the tree can be read; the answer is passed on as the arguments of
// the other bench functions.
const Function where("bench-where", [](const Function::Call& call) -> Function::Result {
  return {.data = {{"race", RunningRace(call)}, {"contest", ContestOf(call)}}};
});

// --- What happens at midnight

const Function endRaces("bench-races", [](const Function::Call& call) -> Function::Result {
  // One call sets at most 100 rooms. With 250 rooms, the call that begins at 200 stops at 249.
  const int first = call.arguments["first"];
  const int rooms = call.arguments["rooms"];
  for (int room = first; room < std::min(first + 100, rooms); ++room)
    call.agenda.Set({"tournament room/" + RoomOf(call.arguments["race"], room), call.arguments["time"], "null"});
  return {};
});

const Function midnight("bench-midnight", [](const Function::Call& call) -> Function::Result {
  EachDay::Begin(call);
  call.agenda.Set({"designs/" + call.arguments["contest"].get<std::string>(), call.now, "\"\""});
  return {};
});

const Function forget("bench-forget", [](const Function::Call& call) -> Function::Result {
  call.agenda.Set({"old tournament/" + call.arguments["race"].get<std::string>(), call.now, "null"});
  return {};
});

// --- Players

std::int64_t Now() {
  using namespace std::chrono;
  // The wall clock, as these times are compared with the cloud's; waits are measured with the
  // steady clock, which never jumps.
  return duration_cast<milliseconds>(system_clock::now().time_since_epoch()).count();
}

// Port 0 lets the system pick a free one, which Port() then tells.
std::unique_ptr<CloudServer> StartCloud(const std::string& data, int port = 0) {
  std::string error;
  auto cloud = CloudServer::Start(
      {.data = data, .content = Files::Built() + "/bundles", .seeds = Files::Assets() + "/cloud/seeds.json"},
      "127.0.0.1", port, error);
  if (!cloud) throw std::runtime_error(error);
  return cloud;
}

class Visitor {
 public:
  // Members are built in the order they are declared: the account needs the line and the id needs
  // the account, so that order must stay. Making the account isn't among the waits.
  explicit Visitor(int port) : line(port), account(line.Ask("POST", "/accounts/new").body), id(account["id"]) {}
  json Ask(const char* method, const std::string& path, const json& body = {}) {
    const auto start = std::chrono::steady_clock::now();
    const CloudLine::Answer answer =
        line.Ask(method, path, body, "Authorization: Bearer " + account["token"].get<std::string>() + "\r\n");
    // Requests are grouped by path without the query, and all below /tree/users count as one,
    // since each player's path differs. Both sizes of the leaderboard therefore share a name.
    waits.emplace_back(std::chrono::duration<double, std::milli>(std::chrono::steady_clock::now() - start).count(),
                       path.starts_with("/tree/users") ? "/tree/users" : path.substr(0, path.find('?')));
    if (answer.status != 200)
      throw std::runtime_error(path + ": " + std::to_string(answer.status) + " " + answer.body.dump());
    return answer.body.is_object() ? answer.body.value("data", json()) : json();
  }
  json Call(const std::string& function, const json& arguments) {
    return Ask("POST", "/functions/" + function, arguments);
  }

  CloudLine line;
  const json account;
  const std::string id;
  // The time comes first in the pair, so plain sorting puts the quickest request first.
  std::vector<std::pair<double, std::string>> waits;
};

// The list on which everybody stands.
json ReadMonth(Visitor& player, int rows) {
  return player.Ask("GET", "/functions/GetLeagueLeaderboard?playerCount=" + std::to_string(rows) +
                               "&leaderboardId=" + Month::At(Now()).Id());
}

// All that costs more than a look at one's own record.
void Live(Visitor& player, const std::string& race, int level) {
  // A pause after each request, outside the measured time.
  const auto rest = [] { std::this_thread::sleep_for(std::chrono::milliseconds(20)); };
  const std::string own = "/tree/users/" + player.id;
  player.Ask("PUT", own + "/public.json", {{"a", "Mira"}, {"b", level}, {"o", "animal1_face"}});
  rest();
  // As games do, which name each write and those that it may follow.
  const std::string record = "users/" + player.id;
  // A chain of two writes: "one" follows "none", then "two" follows "one".
  for (const auto& [name, before] : {std::pair("one", "none"), {"two", "one"}}) {
    player.Ask("PATCH", "/tree/.json",
               {{record + "/public/b", level + 1}, {record + "/private/gj", {{"a", name}, {"b", {before}}}}});
    rest();
  }
  player.Call("JoinTournamentV3", {{"tournament", race}, {"currentLeague", "Gold"}});
  rest();
  ReadMonth(player, 100);
  rest();
  player.Ask("GET", "/functions/GetLeagueLeaderboard?playerCount=10&leaderboardId=" + Month::At(Now()).Before().Id());
  rest();
  // Searches by name from "player 12" on, with %22 for the quotes and %20 for the space; teams
  // bear their leader's name, such as "Player 120".
  player.Ask("GET", "/tree/team/info.json?orderBy=%22sn%22&startAt=%22player%2012%22&limitToFirst=50");
  rest();
  player.Ask("GET", "/tree/team/info.json?orderBy=%22required_level%22&startAt=0&endAt=50&limitToLast=50");
  rest();
}

// Some at a time, one after the other, each beside a game that listens.
class Visitors {
 public:
  Visitors(int port, std::string race) : port(port), race(std::move(race)) {
    constexpr int atOnce = 8;
    // Started in the body, when all members exist, because the threads use the mutex and the flag
    // at once.
    for (int i = 0; i < atOnce; ++i) threads.emplace_back([this, i] { Come(i); });
  }
  ~Visitors() { Leave(); }
  void Leave() {
    // A visitor under way finishes all its requests before its thread ends. Leave may be called
    // twice, by Play and by the destructor: threads already joined are skipped.
    isOver = true;
    for (std::thread& thread : threads)
      if (thread.joinable()) thread.join();
  }

  std::vector<std::pair<double, std::string>> waits;

 private:
  void Come(int number) {
    CloudLine listening(port);
    listening.Send("GET", "/events");
    for (int level = 10 * number + 1; !isOver; ++level) {
      Visitor player(port);
      Live(player, race, level % 200);
      // Locked only to hand over a finished visit, so the threads don't hold each other up while
      // they ask.
      const std::lock_guard lock(mutex);
      waits.insert(waits.end(), player.waits.begin(), player.waits.end());
    }
  }

  const int port;
  const std::string race;
  std::mutex mutex;
  std::atomic<bool> isOver = false;
  std::vector<std::thread> threads;
};

}  // namespace

void Country::Settle(const std::string& data, int players) {
  const auto cloud = StartCloud(data);
  Visitor mayor(cloud->Port());
  json place = mayor.Call("bench-where", json::object());
  // Only full rooms are settled: 100 players make 2 rooms with 80 players.
  for (int room = 0; room < players / playersARoom; ++room) {
    place["room"] = room;
    mayor.Call("bench-settle", place);
  }
}

double Country::MonthsList(const std::string& data) {
  const auto cloud = StartCloud(data);
  Visitor player(cloud->Port());
  constexpr int times = 20;
  for (int i = 0; i < times; ++i) ReadMonth(player, 100);
  std::ranges::sort(player.waits);
  // The middle of the 20 sorted waits, so a slow first reading hardly counts.
  return player.waits[times / 2].first;
}

Country::Waited Country::Play(const std::string& data, int players, int count) {
  std::vector<std::unique_ptr<CloudServer>> clouds;
  // The first cloud gets a free port and the others are started on that same one.
  for (int i = 0; i < count; ++i) clouds.push_back(StartCloud(data, i ? clouds[0]->Port() : 0));
  const int port = clouds[0]->Port();
  Visitor clock(port);
  json place = clock.Call("bench-where", json::object());
  // Five seconds ahead, to leave time for setting the ends of all races and for the crowd to begin
  // before they fall due.
  const std::int64_t time = Now() + 5000;
  place["time"] = time;
  const int rooms = players / playersARoom;
  place["rooms"] = rooms;
  for (int first = 0; first < rooms; first += 100) {
    place["first"] = first;
    clock.Call("bench-races", place);
  }

  Visitors crowd(port, place["race"]);
  const auto wait = [&] {
    const auto isBusy = [](const auto& cloud) { return cloud->NextDueWork() <= Now() + 1000; };
    // Done only after ten looks in a row, 100 ms apart, at which no cloud has work due within the
    // next second; one busy cloud starts the count anew.
    for (int quiet = 0; quiet < 10; quiet = std::ranges::any_of(clouds, isBusy) ? 0 : quiet + 1)
      std::this_thread::sleep_for(std::chrono::milliseconds(100));
  };
  std::this_thread::sleep_for(std::chrono::milliseconds(std::max<std::int64_t>(time - Now(), 0)));
  // Forgetting waits until midnight's work is quiet, so that the race isn't cleared away while its
  // rooms are still being ended.
  Visitor(port).Call("bench-midnight", place);
  wait();
  Visitor(port).Call("bench-forget", place);
  wait();
  // The threads add to the waits until they are joined, so this must come before sorting and
  // reading.
  crowd.Leave();
  std::ranges::sort(crowd.waits);
  const std::size_t requests = crowd.waits.size();
  // Of 2000 sorted waits, below(990) is the one at index 1980. Anything under 1000 stays within
  // the list.
  const auto below = [&](std::size_t thousandths) { return crowd.waits[requests * thousandths / 1000].first; };
  return {crowd.waits.back().first, crowd.waits.back().second, requests, below(500), below(990), below(999)};
}
