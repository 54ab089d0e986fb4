/*
 * Tests the monthly leaderboard from both ends. The first tests ask a simulated cloud over its
 * HTTP paths, with a desk whose clock they move by hand: points are counted, players ranked,
 * months closed and prizes marked as claimed. Small cloud functions defined here let them start a
 * tournament, move many players at once and read the raw standings. The later tests run the game
 * itself against a cloud that is stopped, slowed or started again, and check that a prize is paid
 * once at most and that windows don't stay open for nothing. In both halves the order of wins,
 * time and requests is what is being tested.
 */
#include <climits>
#include <map>
#include <nlohmann/json.hpp>
#include <random>

#include "CloudGame.h"
#include "Newcomer.h"
#include "backend/http/HttpClient.h"
#include "backend/http/WebRequestManager.h"
#include "cloud/FunctionResult.h"
#include "cloud/Store.h"
#include "cloud/simulated/Month.h"
#include "engine/Clock.h"
#include "engine/World.h"
#include "foundation/Outside.h"
#include "pilot/Pilot.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "social/leaderboard/Leaderboards.h"
#include "social/leaderboard/WLeaderboard.h"
#include "social/leaderboard/WLeaderboardClaim.h"

namespace {

// All in milliseconds, like the desk's clock.
constexpr std::int64_t minute = 60'000, hour = 60 * minute, day = 24 * hour;

// As the game asks, by a GET.
nlohmann::json List(CloudDesk& desk, const std::string& month, int count = 100) {
  return desk.Ask(
      "mira", "GET",
      "/functions/GetLeagueLeaderboard?leaderboardId=" + month + "&playerCount=" + std::to_string(count))["data"];
}

// As a tournament does it that runs for an hour.
const Function race("test-race", [](const Function::Call& call) -> Function::Result {
  // The race begins with the call, so wins before it count single, and it ends exactly one hour
  // later.
  call.Write({{"tournament/settings/cup", {{"startDate", call.now}, {"endDate", call.now + hour}}},
              {"tournament/cup/players/" + call.caller + "/room", "a|Gold"}});
  return {};
});

// Many win some levels; and the list as it is for one of them, who may stand far behind the others.
const Function crowd("test-crowd", [](const Function::Call& call) -> Function::Result {
  for (const auto& [player, won] : call.arguments.items()) Month::Count(call, player, won);
  return {};
});
// Answers with arrays, not objects: 0 is the id, 1 the points, 2 the place now and 3 the place at
// midnight. The tests read them by these numbers.
const Function standings("test-standings", [](const Function::Call& call) -> Function::Result {
  nlohmann::json rows = nlohmann::json::array();
  const std::string player = call.arguments["player"];
  for (const Month::Place& place :
       Month::Find("january_2027")->Standings(call.tree, call.now, call.arguments["count"], player))
    rows.push_back({place.id, place.points, place.place, place.before});
  return {.data = rows};
});

struct January : Newcomer {
  January() {
    now = Month::Find("january_2027")->Start() + 12 * hour;
    // The clock was set directly, so a pass of no time follows to let the desk take it up.
    Pass(0);
  }
};

}  // namespace

TEST_CASE("Two levels a day are enough for the month's first hundred, sixteen for the podium") {
  // Levels a day, then the best and the worst rank allowed after twenty days.
  for (const auto& [levels, best, worst] : {std::tuple(2, 40, 110), {16, 1, 4}}) {
    CAPTURE(levels);
    January desk;
    for (int days = 0; days < 20; ++days) {
      desk.Win(levels);
      // The wins are reckoned at 90 seconds a level, and the rest fills up the day: after two
      // levels 86,400 - 180 = 86,220 seconds pass.
      desk.Pass(day - levels * 90'000);
    }
    const nlohmann::json list = List(desk, "january_2027");
    CHECK(list["leaderboard"].size() == 100);
    // Ten points a level for twenty days: 2 levels a day make 400, 16 make 3200.
    CHECK(list["currentPlayerData"]["progress"] == levels * 200);
    CHECK(list["currentPlayerRank"] >= best);
    CHECK(list["currentPlayerRank"] <= worst);
    CHECK(list["currentPlayerData"]["name"] == "Mira");
  }
}

TEST_CASE("The list has its rows best first, with the places of last midnight") {
  January desk;
  CHECK(List(desk, "january_2027")["currentPlayerRank"] == nullptr);
  desk.Win();
  desk.Pass(5 * day);
  const nlohmann::json yesterday = List(desk, "january_2027", 200);
  // From noon, 13 hours lead past midnight, so the places to compare with are new ones.
  desk.Pass(13 * hour);
  const nlohmann::json today = List(desk, "january_2027", 200);
  int before = INT_MAX, places = 0;
  for (const nlohmann::json& row : today["leaderboard"]) {
    // The exchange hands back the row before and keeps this one; INT_MAX lets the first row pass.
    // Equal points are allowed, but the ranks must still go up one by one.
    CHECK(row["progress"] <= std::exchange(before, row["progress"].get<int>()));
    CHECK(!row["name"].empty());
    CHECK(row["rank"] == ++places);
  }
  // The player may have lost 60 places at most since midnight.
  CHECK(today["currentPlayerData"]["prevRank"] >= today["currentPlayerRank"].get<int>() - 60);
  CHECK(yesterday["leaderboard"].size() > 100);

  CHECK(List(desk, "december_2026", 10)["leaderboard"].size() == 10);
  CHECK(List(desk, "december_2026")["previous"] == true);
  // A month that hasn't begun is known but has no rows, while a name that is no month gives 404.
  CHECK(List(desk, "february_2027")["leaderboard"] == nullptr);
  for (const char* month : {"smarch_2027", "January_2027", "january", "january_2027x"})
    CHECK(desk.Ask("mira", "GET", std::string("/functions/GetLeagueLeaderboard?leaderboardId=") + month) == 404);
}

TEST_CASE("Everybody's own place is right, now and at midnight, without all others being read") {
  January desk;
  std::minstd_rand random(3);
  const auto read = [&](int count, const std::string& player) -> nlohmann::json {
    const nlohmann::json question{{"count", count}, {"player", player}};
    return desk.Ask("mira", "POST", "/functions/test-standings", question.dump())["data"];
  };
  std::map<std::string, int> atMidnight;
  for (int days = 0; days < 3; ++days) {
    // From the second round on this is read at midnight itself, before new wins come in, so it
    // holds what column 3 must say for the rest of the day. The first round starts at noon and is
    // therefore not compared.
    for (const auto& row : read(10'000, "")) atMidnight[row[0]] = row[2];
    nlohmann::json won;
    // Every fiftieth draw may win up to 1999 levels, the others up to 19, so some players leap
    // over many. A player drawn twice keeps the later number.
    for (int i = 0; i < 400; ++i) won["player" + std::to_string(random() % 600)] = random() % (i % 50 ? 20 : 2000);
    CHECK(desk.Ask("mira", "POST", "/functions/test-crowd", won.dump()).is_object());
    const nlohmann::json all = read(10'000, "");
    for (int i = 0; i < std::ssize(all); ++i) {
      CHECK(all[i][2] == i + 1);
      // Whoever wasn't in the list at midnight has -1.
      if (days > 0) CHECK(all[i][3] == (atMidnight.contains(all[i][0]) ? atMidnight[all[i][0]] : -1));
    }
    for (int i = 0; i < std::ssize(all); i += 37) {
      // Fifty rows are asked for. Player 37 is among them, at index 37; player 74 isn't, so his
      // row is added as a 51st, at index 50.
      const nlohmann::json few = read(50, all[i][0]), own = few[std::min(i, 50)];
      CHECK(few.size() == (i < 50 ? 50 : 51));
      CHECK(own[0] == all[i][0]);
      CHECK(own[2] <= i + 1);
      // The own place may be better than in the full list, but only among players in the same
      // hundred of points: 1210 and 1290 both give 12.
      CHECK(all[own[2].get<int>() - 1][1].get<int>() / 100 == own[1].get<int>() / 100);  // ahead of equal ones
    }
    // Passes just what is left of the day, so the next round begins exactly at midnight.
    desk.Pass(day - desk.now % day);
  }

  // As older clouds have left it.
  const nlohmann::json last = read(10'000, "").back(), place = read(50, last[0]).back();
  // The cloud has to let go of its store before the test opens it. The range takes in the keys
  // that begin with "crowd", as these sort before "crowe"; the reopened cloud must still find the
  // same place without them.
  desk.cloud.reset();
  std::string error;
  Store::Open(desk.place, error)->DeleteRange("tree/simulated/crowd", "tree/simulated/crowe");
  desk.Open();
  CHECK(read(50, last[0]).back() == place);
}

TEST_CASE("A won level counts double while the player races") {
  January desk;
  desk.Win(2);
  desk.Ask("mira", "POST", "/functions/test-race");
  desk.Win(3);
  desk.Pass(hour);
  desk.Win();
  // Two wins before the race give 20, three in it 20 each, and the one after its end 10 again.
  CHECK(List(desk, "january_2027")["currentPlayerData"]["progress"] == 20 + 60 + 10);
}

TEST_CASE("Levels count no faster than somebody can play, and those that came too early count later") {
  January desk;
  const auto points = [&] { return List(desk, "january_2027")["currentPlayerData"]["progress"].get<int>(); };
  desk.Win(5);
  CHECK(points() == 50);
  for (int i = 0; i < 500; ++i)  // at once
    desk.Ask("mira", "PUT", desk.home + "/public/b.json", std::to_string(++desk.levels));
  const int atOnce = points();
  // Of 500 levels sent at once, 60 count at most. Ten minutes later one win brings 110 points, so
  // ten of those held back are counted with it.
  CHECK(atOnce <= 50 + 600);
  desk.Pass(10 * minute);
  desk.Win();
  CHECK(points() == atOnce + 110);
  desk.levels = 0;
  // The level number is now lower than the one the cloud knows, so this win adds nothing. The next
  // two give 20, and nothing held back from before comes with them.
  desk.Win();  // the game was begun anew
  CHECK(points() == atOnce + 110);
  desk.Pass(10 * minute);
  desk.Win(2);
  CHECK(points() == atOnce + 130);
}

TEST_CASE("A month that is over stays as it ended") {
  January desk;
  desk.Win(30);
  desk.now = Month::Find("january_2027")->End();
  desk.Pass(0);
  const nlohmann::json last = List(desk, "january_2027");
  desk.Pass(40 * day);
  desk.Win(10);
  // Ten wins made long after the end must not change a row.
  CHECK(List(desk, "january_2027")["leaderboard"] == last["leaderboard"]);
}

TEST_CASE("The world is the same in every cloud, however often one looked") {
  const auto world = [](CloudDesk& desk) {
    return nlohmann::json{List(desk, "february_2027")["leaderboard"],
                          desk.Ask("mira", "GET", "/tree/content/admin.json"),
                          desk.Ask("mira", "GET", "/tree/tournament/leaderboard.json")};
  };
  // One cloud is asked daily and the other only after 31 days, at noon on the first of February.
  // Equal answers mean that the world follows from the date and not from the steps taken.
  January often, once;
  for (int days = 0; days < 31; ++days) {
    often.Pass(day);
    world(often);
  }
  once.Pass(31 * day);
  CHECK(world(often) == world(once));
}

TEST_CASE("Settings of three months are there in every cloud, and a month's mark is taken once it's over") {
  January desk;
  const auto settings = [&] { return desk.Ask("mira", "GET", "/tree/tournament/leaderboard.json"); };
  for (const char* month : {"december_2026", "january_2027", "february_2027"}) {
    CAPTURE(month);
    CHECK(settings()[month]["leaderboardPrizes"].size() == 4);
    CHECK(settings()[month]["internalTesting"] == false);
  }
  desk.Pass(100 * day);
  // A hundred days after the first of January it is April, so March, April and May remain. This
  // has to be checked before the claims, which add a claimedPlayers entry to the same settings.
  CHECK_MESSAGE(settings().size() == 3, settings().dump());
  CHECK(settings().contains("may_2027"));

  const auto claim = [&](const std::string& month) {
    return desk.Ask(
        "mira", "POST", "/functions/Claim",
        R"({"id":"c)" + month + R"(","mark":"tournament/leaderboard/claimedPlayers/)" + month + "/" + desk.id + "\"}");
  };
  // April is still running, so its mark is refused.
  CHECK(claim("april_2027") == 403);
  CHECK(claim("march_2027")["success"] == true);
  CHECK(settings()["claimedPlayers"]["march_2027"][desk.id] == true);
}

// --- The game's side

TEST_CASE("A month's prize is paid once, also when the game ends before the answer, and is offered no more") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  PrivateData& data = SaveManager::privateData();
  const std::string month = Leaderboards::LastMonth();
  const auto isClaimed = [&] {
    // Static, so that the callback can write to it without a capture, even after this call has
    // returned. It is emptied first, or an old answer would pass for a new one.
    static RunState<std::optional<bool>> answer;
    answer->reset();
    Leaderboards::CheckIfClaimed(month, {Core::Instance(), [](bool hasClaimed) { *answer = hasClaimed; }});
    Game::Frames(0.2f);
    return **answer;
  };
  SUBCASE("who is new gets none") {
    CHECK(isClaimed());
    // The check itself ends the player's being new, yet the month must stay claimed when asked
    // again.
    CHECK_FALSE(data.firstTimeUnlockLeaderboard);
    CHECK(isClaimed());
    return;
  }
  data.firstTimeUnlockLeaderboard = false;
  CHECK_FALSE(isClaimed());
  const double coins = data.totalCoins;
  SUBCASE("in peace") {
    Leaderboards::Claim(month, {"300 money", "10 gem"}, {});
    // The second claim comes before a frame has run, so the first can't have been answered yet.
    // Still 300 coins are paid, not 600.
    Leaderboards::Claim(month, {"300 money", "10 gem"}, {});
    CHECK(isClaimed());
    Game::Frames(0.5f);
  }
  SUBCASE("killed right after the tap") {
    data.totalCoins = coins;
    SaveManager::publicData().currentLevelPlayed = 30;  // else a start resets the coins
    SaveManager::SaveGame();
    Leaderboards::Claim(month, {"300 money", "10 gem"}, {});
    // Time for the claim to set out, but hardly for its answer; the prize has to come after the
    // restart.
    Game::Frames(0.02f);
    game.Restart();
    Game::Frames(1);
    CHECK(isClaimed());
  }
  // Fetched again, as the game may have been restarted since the first reference was taken.
  const PrivateData& now = SaveManager::privateData();
  CHECK(now.totalCoins == coins + 300);
  CHECK(now.totalGems == 10);
  CHECK(now.claimedLeaderboardID == std::vector{month});
}

TEST_CASE("Last month's list comes once, also for whoever comes home twice before the cloud has told it") {
  const DateTime november(2026, 11, 1, 12);
  // The cloud's clock stands at the same moment as the game's, so both mean the same last month.
  CloudFixture cloud([november] { return november.UnixMilliseconds(); });
  const Folder folder;
  Pilot pilot(folder.path, folder.path);
  Setup::Set("cloud.address", cloud.address);
  Setup::Set("home.only", "queue");
  Clock::SetUtcNow(november);
  pilot.PlayGame();
  SaveManager::publicData().currentLevelPlayed = 36;
  SaveManager::privateData().firstTimeUnlockLeaderboard = false;
  pilot.See("Tap");
  *HttpClient::trouble = [](const HttpRequest&) { return HttpClient::Trouble{.delay = 0.5f}; };
  // Each answer now takes half a second, which lets the second visit begin while the first one's
  // question may still be open.
  for (int visit = 0; visit < 2; ++visit) Core::Instance()->LoadScene(SceneID::DecorScene), pilot.See("Play");
  for (int i = 0; i < 20; ++i) {
    pilot.Wait(0.5f);
    // Closes what has opened, so that a second list would get its turn and be counted.
    if (Windows().CurrentActiveWindow()) pilot.Press("Escape");
  }
  CHECK(pilot.windows["WLeaderboard"] == 1);
}

TEST_CASE("Without the cloud the list closes and says why") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  const DateTime now = Clock::UtcNow();
  cloud.Stop();
  SUBCASE("when it's known") { Game::Frames(1); }
  // Empty, but needed: it makes the test run once more without the second in which the game could
  // notice the loss.
  SUBCASE("when it isn't known yet") {}
  WindowManager& windows = Windows();
  windows.ShowWindow(
      "Decor/WLeaderboard",
      WLeaderboardData{LeaderboardSetting{.startDate = now.AddDays(-1), .endDate = now.AddDays(1), .id = "may_2027"}});
  Game::Frames(40);
  CHECK_FALSE(World::Find<WLeaderboard>());
  CHECK(World::Find<WInfo>());
  CHECK(windows.CurrentActiveWindow() == World::Find<WInfo>()->object);
}

TEST_CASE("A prize that can't be claimed now is claimed by the next tap") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  WindowManager& windows = Windows();
  windows.ShowWindow("Decor/WLeaderboardClaim", WLeaderboardClaimData{Leaderboards::LastMonth(), 57, {"10 gem"}});
  Game::Frames(1);
  cloud.Stop();
  Game::Frames(1);
  World::Find<WLeaderboardClaim>()->OnButtonClick("claim");
  Game::Frames(1);
  REQUIRE(World::Find<WInfo>());
  CHECK(SaveManager::privateData().totalGems == 0);

  windows.CloseActiveWindow();
  cloud.Restart();
  // The game gets time to find the cloud again; the claim window must have stayed open behind the
  // message.
  Game::Frames(8);
  REQUIRE(World::Find<WLeaderboardClaim>());
  World::Find<WLeaderboardClaim>()->OnButtonClick("claim");
  Game::Frames(2);
  CHECK_FALSE(World::Find<WLeaderboardClaim>());
  // Exactly 10, so the tap that failed isn't paid on top of this one.
  CHECK(SaveManager::privateData().totalGems == 10);
}

TEST_CASE("The window for a month's prize holds nobody whose prize can't come") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  const std::string month = Leaderboards::LastMonth();
  Windows().ShowWindow("Decor/WLeaderboardClaim", WLeaderboardClaimData{month, 57, {"10 gem"}});
  Game::Frames(1);
  float wait = 1;
  SUBCASE("another device took it") {
    const std::string mark = "tournament/leaderboard/claimedPlayers/" + month + "/" + outside->userId();
    // The same player's mark is taken under another claim id, so the claim from this window can't
    // be the one that pays.
    WebRequestManager::CallFunction("Claim", {{"id", std::string("elsewhere")}, {"mark", mark}}, OnResponse<>{});
    Game::Frames(1);
  }
  SUBCASE("there is no connection") {
    cloud.Stop();
    Game::Frames(1);
    // Without a cloud the window is given 32 seconds to close, instead of the one that a refusal
    // needs.
    wait = 32;
  }
  World::Find<WLeaderboardClaim>()->OnButtonClick("claim");
  Game::Frames(wait);
  CHECK_FALSE(World::Find<WLeaderboardClaim>());
  CHECK(SaveManager::privateData().totalGems == 0);
}
