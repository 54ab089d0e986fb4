/*
 * Checks races from the reading of their settings to the payment of their prizes, in three
 * surroundings. Fixture puts handmade races straight into the manager at a fixed noon. Racer plays
 * one game against a test cloud whose time comes from `present`, so TurnTo comes before the game
 * begins or restarts. Twice goes back and forth between two devices that share such a cloud, and
 * lets requests and answers get lost on the way. An answer needs Game::Frames to come in, and a
 * race held from before a restart has to be loaded again.
 */
#include <algorithm>
#include <atomic>
#include <cstdlib>
#include <random>

#include "CloudGame.h"
#include "Device.h"
#include "LogLines.h"
#include "Winner.h"
#include "backend/http/HttpClient.h"
#include "board/GameStatus.h"
#include "economy/currencies/CoinsManager.h"
#include "engine/Clock.h"
#include "engine/Image.h"
#include "engine/Json.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/SaveManager.h"
#include "services/reminders/Reminders.h"
#include "shell/Core.h"
#include "shell/Feature.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "social/inbox/MailManager.h"
#include "social/inbox/Presents.h"
#include "social/leaderboard/Leaderboards.h"
#include "social/leaderboard/MonthMedal.h"
#include "social/tournaments/TournamentCounter.h"
#include "social/tournaments/TournamentManager.h"
#include "social/tournaments/TournamentPrizes.h"
#include "social/tournaments/WLeagueInfo.h"
#include "social/tournaments/WTournament.h"

namespace {

// A player signed in as "me", and tournaments without a cloud.
struct Fixture : Game {
  // `now` is declared last but has its value before this body runs, as members are initialized
  // first. The clock is set before Core starts, and the game's own question for the time is then
  // led to the same clock, so the days given to Add count from one moment.
  Fixture() {
    Clock::SetUtcNow(now);
    Core::Instance()->Init();
    outside->now = [] { return Clock::UtcNow(); };
    outside->userId = [] { return std::string("me"); };
  }
  // Days count from `now` and may be negative: Add("race", -1, 1) began yesterday and ends
  // tomorrow. The countdown starts a day before the race, and closing and ending fall together.
  // The manager shares the returned object, so a test can go on changing it in place.
  TournamentData& Add(const std::string& id, int startDay, int endDay) {
    const auto made = std::make_shared<TournamentData>(
        Tournaments(), TournamentSetting{.countdownStartDate = now.AddDays(startDay - 1),
                                         .startDate = now.AddDays(startDay),
                                         .closeDate = now.AddDays(endDay),
                                         .endDate = now.AddDays(endDay),
                                         .id = id});
    Tournaments().tournamentDataDict[id] = made;
    return *made;
  }
  // Puts a space after each name, the last one too, so the expected texts end with a space.
  std::string Shown() {
    std::string ids;
    for (const auto& tournament : Tournaments().GetAllTournamentData()) ids += tournament->settings.id + " ";
    return ids;
  }

  const DateTime now{2026, 3, 2, 12};
};

}  // namespace

TEST_CASE("The cloud's records of tournaments are read as it writes them") {
  TournamentSetting setting;
  CHECK(Json::Read(R"({"startDate":86400000,"countdownStartDate":null,"androidVersion":"1.0.0","internalTesting":false,
    "targets":[{"conditions":[{"target":"destroy_tile_red >= 40","consecutive":1}],"progressGain":"value"}],
    "tournamentRequirements":{"tournamentTargetRequirements":[],"tournamentCostRequirements":["0"]},
    "tournamentPrizes":[{"rank":"1","prizes":["1000 money"]},{"rank":"4-10","prizes":["5 gem"]}],
    "tournamentProgressPrizes":[{"target":"200","prizes":["20 money"]},{"target":"0","prizes":["0"]}],
    "rewardReduceRate":{"Wooden":50}})",
                   setting)
            .empty());
  // Times come as milliseconds since 1970: 86400000 is exactly one day, hence 2 January. The null
  // beside it must not count as an error either, since Read has to return an empty message.
  CHECK(setting.startDate == DateTime(1970, 1, 2));
  const auto test = setting.targets.at(0).conditions.at(0).Read();
  REQUIRE(test);
  CHECK(test->status == Status::destroy_tile_red);
  CHECK(test->comparison == ">=");
  CHECK(test->value == 40);
  CHECK(setting.targets[0].conditions[0].GetTargetSprite() == "red_tile");
  // A single "0" stands for nothing to pay, and in the progress prizes below for nothing to win.
  // It must not turn into a cost or a prize with the amount zero.
  CHECK(setting.tournamentRequirements.CostData().empty());
  CHECK(setting.tournamentPrizes[0].IsPrizeInRange(1));
  // Rank 11 begins with the same digit as the range "1", so comparing only the beginnings of the
  // texts would fail here. For "4-10" both ends belong to the range.
  CHECK_FALSE(setting.tournamentPrizes[0].IsPrizeInRange(11));
  CHECK(setting.tournamentPrizes[1].IsPrizeInRange(4));
  CHECK(setting.tournamentPrizes[1].IsPrizeInRange(10));
  CHECK_FALSE(setting.tournamentPrizes[1].IsPrizeInRange(11));
  CHECK(setting.tournamentProgressPrizes[0].PrizesData().size() == 1);
  CHECK(setting.tournamentProgressPrizes[1].PrizesData().empty());
  // Neither an empty text, a number alone, a value that isn't a number, an unknown status nor a
  // status without a comparison makes a condition. Read then gives nothing, which callers have to
  // check before they use it.
  for (const char* text : {"", "0", "destroy_tile_red >= many", "no_such_status > 1", "earn_moves"})
    CHECK_FALSE(TournamentGameCondition{text}.Read());

  UserTournamentData entry;
  CHECK(Json::Read(R"({"room":"k7|300-*|x","progress":7})", entry).empty());
  // The record names no rank, so the field keeps -1, which can't be taken for a place. The room's
  // type is what follows the first bar only; the second bar stays part of it.
  CHECK(entry.rank == -1);
  CHECK(entry.RoomType() == "300-*|x");
}

TEST_CASE_FIXTURE(Fixture, "Beginners race by themselves, and who is in a small race sees no other") {
  struct Case {
    int levels;
    const char* joined;
    const char* shown;
  };
  Add("big", -1, 1);
  Add("mini_tournament_1", -3, -1);
  Add("mini_tournament_2", -1, 1);
  Add("mini_tournament_3", 1, 3);
  // With 25 levels the running small race hides the big one, with 30 it is the other way round.
  // Having joined counts for more than the level: with 40 the small race stays. In the last row
  // the joined small race is over and still shown, but now beside the big one, and no other small
  // race is offered. The third small race starts tomorrow and appears in no row.
  for (const Case& row :
       {Case{25, "", "mini_tournament_2 "}, Case{30, "", "big "}, Case{40, "mini_tournament_2", "mini_tournament_2 "},
        Case{25, "mini_tournament_1", "big mini_tournament_1 "}}) {
    CAPTURE(row.levels);
    SaveManager::publicData().currentLevelPlayed = row.levels;
    SaveManager::privateData().miniTournamentJoined = row.joined;
    CHECK(Shown() == row.shown);
  }
}

TEST_CASE_FIXTURE(Fixture, "Places and ranks go by the points, also after the player has won") {
  TournamentData& race = Add("race", -1, 1);
  race.myTournamentData = UserTournamentData{.userId = "me", .room = "r|Gold", .progress = 30};
  // Two players share 50 points, which tells places from ranks: "me" stands third in the list, but
  // 30 is the second highest score. A score that nobody has, such as 11, gives -1.
  for (const auto& [id, points] : std::vector<std::pair<std::string, int>>{{"a", 50}, {"b", 50}, {"me", 30}, {"c", 10}})
    race.ranking.push_back({.userId = id, .progress = points});
  CHECK(race.Place() == 3);
  CHECK(race.GetRank(50) == 1);
  CHECK(race.GetRank(30) == 2);
  CHECK(race.GetRank(10) == 3);
  CHECK(race.GetRank(11) == -1);
  // Adds to the points, doesn't replace them: 30 + 25 = 55, which passes both players with 50. The
  // size is checked because the player's row has to be changed and moved, not added a second time.
  race.UpdateMyTournamentDataProgress(25);
  CHECK(race.Place() == 1);
  CHECK(race.GetRank(50) == 2);
  CHECK(race.ranking.size() == 4);
}

TEST_CASE_FIXTURE(Fixture, "Whoever asks for the player's races gets them with their points, and the months that run") {
  // Without a race of the player's the score is -1, which differs from a race with 0 points.
  CHECK(Tournaments().GetOneTournamentScore() == -1);
  // Starts tomorrow and has no entry of the player, so it has to be missing from both lists below.
  // Names and points are joined by commas in the same order, so that the two texts can be matched.
  Add("announced", 1, 3);
  Add("first", -1, 1).myTournamentData = UserTournamentData{.progress = 30};
  Add("second", -1, 1).myTournamentData = UserTournamentData{.progress = 5};
  CHECK(Tournaments().GetAllTournamentID() == "first,second");
  CHECK(Tournaments().GetAllTournamentScore() == "30,5");
  CHECK(Tournaments().GetOneTournamentScore() == 30);
  CHECK(Tournaments().IsAnyTournamentActive());

  Tournaments().leaderboardSettingDict["february_2026"] = {.startDate = now.AddDays(-30), .endDate = now.AddDays(-2)};
  // February's board ended two days ago: it is still counted among all settings, but isn't active.
  // Only March, which began two days ago, is available.
  CHECK_FALSE(Tournaments().IsAnyLeaderboardActive());
  Tournaments().leaderboardSettingDict["march_2026"] = {.startDate = now.AddDays(-2), .endDate = now.AddDays(28)};
  CHECK(Tournaments().GetAllLeaderboardSettings().size() == 2);
  CHECK(Tournaments().GetAvailableLeaderboardSettings().size() == 1);
}

TEST_CASE_FIXTURE(Fixture, "The first fifteen rise a league, those after place 35 fall, as far as there is one") {
  using enum TournamentLeague;
  // Tests both sides of each border: 15 still rises and 16 stays, 35 stays and 36 falls. The last
  // two rows are the ends of the ladder, where the league remains as it is.
  for (const auto& [before, place, after] : {std::tuple(Silver, 15, Gold),
                                             {Silver, 16, Silver},
                                             {Silver, 35, Silver},
                                             {Silver, 36, Bronze},
                                             {Wooden, 36, Wooden},
                                             {Sapphire, 1, Sapphire}}) {
    CAPTURE(place);
    CHECK(TournamentPrizes::LeagueAfter(before, place) == after);
  }
}

TEST_CASE_FIXTURE(Fixture, "While the ranking is read nobody stands in it") {
  // The entry has a room but `ranking` is empty, which is the state between opening the window and
  // the arrival of the room's list. The ranking panel is open then, while its first row and the
  // emblem have to stay hidden.
  Add("race", -1, 1).myTournamentData = UserTournamentData{.userId = "me", .room = "r1|Wooden"};
  SceneObject* window = Windows().ShowWindow("Decor/WTournament", std::string("race"));
  Frames(1);
  REQUIRE(window->Find("Ranking")->IsActive());
  CHECK_FALSE(window->Find("Ranking")->Find("First Rank")->IsActive());
  CHECK_FALSE(window->Find("Ranking")->Find("Emblem")->IsActive());
}

TEST_CASE_FIXTURE(Fixture, "A level is worth less to a race with each try") {
  TournamentData& race = Add("race", -1, 1);
  // The gain "value" passes on the level's own points, so the counter shows the effect of the lost
  // tries alone.
  race.settings.targets = {TournamentTarget{{{"earn_points > 0", 0}}, "value"}};
  race.myTournamentData = UserTournamentData{.room = "r|Gold"};
  GameStatus::Instance().NewGameSession();
  // The worth falls from 100 to 70, 50 and 30 and then stays: nine losses give as much as three.
  for (const auto& [losses, points] : {std::pair(0, "100"), {1, "70"}, {2, "50"}, {3, "30"}, {9, "30"}}) {
    CAPTURE(losses);
    SaveManager::playerData().consecutiveFailCount = losses;
    // Has to follow the change of the fail count, and the counter is made new in each round, so no
    // text from the round before is left on it.
    TournamentCounter::NoteWorth();
    auto* counter = Templates::Make("Level/TournamentCounter")->Get<TournamentCounter>();
    counter->Show(Tournaments().tournamentDataDict["race"]);
    CHECK(counter->amount->text == points);
  }
}

TEST_CASE("Won levels earn what the best target that was met gives") {
  struct Case {
    const char* what;
    std::vector<TournamentTarget> targets;
    std::vector<std::vector<std::pair<Status, int>>> levels;
    int points;
  };
  using enum Status;
  // The gain is a text: "value" gives what was counted, "target" what was asked for, and a number
  // gives itself. With three wins where `consecutive` is 2, "value" earns 3 and "target" earns 2.
  const auto target = [](const char* text, int consecutive, const char* gain) {
    return TournamentTarget{{{text, consecutive}}, gain};
  };
  // A lost level is one in which nothing was counted, so it is simply an empty list.
  const std::vector<std::pair<Status, int>> won{{complete_level, 1}}, lost{};
  // Targets compete and don't add up: of 4 and 7 the race gets 7, not 11. With `consecutive` 2,
  // two wins earn nothing yet and three do, while a loss between wins breaks the row. A target
  // with an unknown status earns nothing, but one without conditions is met even by a lost level.
  const std::vector<Case> cases{
      {"what was counted", {target("destroy_tile_red > 0", 0, "value")}, {{{destroy_tile_red, 12}}}, 12},
      {"too few", {target("destroy_tile_red >= 13", 0, "value")}, {{{destroy_tile_red, 12}}}, 0},
      {"the best counts, not both",
       {target("destroy_tile_red > 0", 0, "4"), target("generate_bomb > 0", 0, "7")},
       {{{destroy_tile_red, 1}, {generate_bomb, 1}}},
       7},
      {"three wins in a row", {target("complete_level == 1", 2, "value")}, {won, won, won}, 3},
      {"their number", {target("complete_level == 1", 2, "target")}, {won, won, won}, 2},
      {"a loss between them", {target("complete_level == 1", 2, "5")}, {won, lost, won}, 0},
      {"this run has seen too few", {target("complete_level == 1", 2, "5")}, {won, won}, 0},
      {"unreadable", {target("complete_levels == 1", 0, "5")}, {won}, 0},
      {"no condition", {{{}, "5"}}, {lost}, 5},
  };
  CloudFixture cloud;
  for (const Case& row : cases) {
    CAPTURE(row.what);
    // A new game for each row, so that a row of wins from one case can't continue in the next. The
    // cloud is shared, as the race is put into the manager by hand.
    CloudGame game(cloud.address);
    TournamentManager& manager = Tournaments();
    const DateTime now = outside->now();
    const auto race = std::make_shared<TournamentData>(
        manager, TournamentSetting{.startDate = now.AddDays(-1), .endDate = now.AddDays(1), .id = "race"});
    race->settings.targets = row.targets;
    race->myTournamentData = UserTournamentData{.room = "r|Gold"};
    manager.tournamentDataDict["race"] = race;
    for (const auto& level : row.levels) Winner::Play(level);
    // One call after the last level settles the whole list, so `points` is the total and not the
    // gain per level.
    manager.AddProgressIfConditionMet(false);
    CHECK(race->myTournamentData->progress == row.points);
    // The comparison yields 0 or 1: a race that earned something is noted once to be shown, and
    // one that earned nothing isn't noted.
    CHECK(manager.gonnaShowTournamentId.size() == (row.points > 0));
  }
}

namespace {

// Milliseconds since 1970. The cloud gets a callback that reads this instead of a fixed time, so
// turning it works at once, without building the cloud anew.
std::atomic<std::int64_t> present;  // the cloud's time, which is the game's

void TurnTo(DateTime time) { present = time.UnixMilliseconds(); }

// Somebody with thirty-six levels in a cloud whose clock can be turned.
struct Racer : Winner {
  Racer() { Begin(); }
  // Runs after each restart too, so the level is back at 36 then, whatever the run before had
  // reached. Marking the dialogues as shown keeps them out of the tests, and the frames at the end
  // give the list of races time to arrive.
  void Begin() {
    SaveManager::publicData().currentLevelPlayed = 36;
    SaveManager::privateData().dialogueShowed.assign(200, true);
    Tournaments().Init({});
    Game::Frames(0.3f);
  }
  void Restart() {
    Game::Frames(0.2f);
    game.Restart();
    Begin();
  }
  // Gives null if the manager doesn't know the race; callers that go on to use it rely on its
  // being listed. The frames let the answer arrive, so the entry can be looked at right after the
  // return. After a restart the manager has new objects, and a pointer from an earlier call no
  // longer shows what happens.
  std::shared_ptr<TournamentData> Load(const std::string& id = "tournament_20260302") {
    const auto race = Tournaments().GetTournamentData(id);
    if (race) race->LoadMyProgressInThisTournament(false);
    Game::Frames(0.5f);
    return race;
  }

  // With all that it asks for, to the button "Join".
  void ComeToRace() {
    Load();
    // Comes after Load, since a race may want progress before it lets anybody in, and one won
    // level is enough for that.
    Win();
    Windows().ShowWindow("Decor/WTournament", std::string("tournament_20260302"));
    Game::Frames(2);
  }

  // From the first day to the morning after the last, with little done for it.
  std::shared_ptr<TournamentData> LoadEnded(const std::string& id) {
    Load();
    Win();
    Join(id);
    Load();
    TurnTo(DateTime(2026, 3, 4, 0, 5));
    Restart();
    return Load();
  }

  CloudFixture cloud{[] { return present.load(); }};
  CloudGame game{cloud.address};
};

}  // namespace

TEST_CASE("The points of a level count once, whatever is lost on the way") {
  struct Case {
    const char* what;
    HttpClient::Trouble trouble;
    bool restarts;
  };
  const std::string id = "tournament_20260302";
  // The three ways differ in what the cloud knows. A lost request never reached it, so the points
  // must be sent again; with a lost answer it has them already, and sending again must not double
  // them. The third row stays in the same run and relies on the game's own retry.
  for (const Case& row : {Case{"the game ended before the cloud heard of them", {.isLost = true}, true},
                          Case{"the answer was lost", {.answerIsLost = true}, true},
                          Case{"the connection comes back", {.isLost = true}, false}}) {
    CAPTURE(row.what);
    TurnTo(DateTime(2026, 3, 2, 12));
    Racer racer;
    racer.Load();
    racer.Win();
    REQUIRE(Racer::Join(id) == 200);
    auto race = racer.Load();
    *HttpClient::trouble = [&row](const HttpRequest& request) {
      // Only PATCH requests suffer, so that reading the race still works while its points can't be
      // told.
      return request.method == "PATCH" ? row.trouble : HttpClient::Trouble{};
    };
    racer.Win();
    // Writes the points into the record before the restart, which is where the next run finds what
    // the cloud may not have heard.
    SaveManager::SaveGame();
    Game::Frames(0.5f);
    const int points = race->myTournamentData->progress;
    // A single level is worth 500 here. The one won before joining has added nothing to it.
    CHECK(points == 500);
    *HttpClient::trouble = {};
    if (row.restarts)
      racer.Restart(), race = racer.Load();
    else
      Game::Frames(31);
    // The same number has to stand in three places: in the game, in the player's own entry and in
    // the player's row in the room. Too few would mean a lost level, 1000 a level counted twice.
    CHECK(race->myTournamentData->progress == points);
    CHECK(CloudGame::Read(race->MyPath() + "/progress") == points);
    CHECK(CloudGame::Read(race->RoomPath() + "/" + outside->userId() + "/progress") == points);
  }
}

TEST_CASE("A level that was won before the cloud told of the race counts once, if the player was in it by then") {
  const std::string id = "tournament_20260302";
  // The test runs once for each subcase, from the top. Joined before, the level is worth 500;
  // joined after it, the same level is worth nothing.
  int points = 500;
  SUBCASE("joined before") {}
  SUBCASE("joined after it") { points = 0; }
  TurnTo(DateTime(2026, 3, 2, 12));
  Racer racer;
  racer.Load();
  racer.Win();
  if (points > 0) REQUIRE(Racer::Join(id) == 200);
  racer.Load();
  SaveManager::SaveGame();
  racer.Restart();
  // Won after the restart but before Load, so the game doesn't yet know whether the player is in
  // the race. It has to keep the level until the entry is read and decide then.
  racer.Win();
  if (points == 0) REQUIRE(Racer::Join(id) == 200);
  // Reads twice because the kept level must be used up by the first reading; otherwise the second
  // one would show 1000.
  for (int reads = 0; reads < 2; ++reads) CHECK(racer.Load()->myTournamentData->progress == points);
}

TEST_CASE("What the record notes of the newest race outlasts late tries to tell the cloud of the last one") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  // Makes a race that isn't in the manager's list and gives it points, which are both noted in the
  // record and sent to the cloud. The returned pointer keeps the race alive until its late retry.
  const auto win = [](const char* id, int points) {
    const auto race = std::make_shared<TournamentData>(Tournaments(), TournamentSetting{.id = id});
    race->myTournamentData = UserTournamentData{.room = "r1|Gold"};
    race->UpdateMyTournamentDataProgress(points);
    Game::Frames(0.3f);
    return race;
  };
  *HttpClient::trouble = [](const HttpRequest&) { return HttpClient::Trouble{.isLost = true}; };
  const auto last = win("last", 5);
  *HttpClient::trouble = {};
  const auto newest = win("newest", 7);
  // Long enough for the first race to try again, now with success. That must neither clear the
  // note nor put 5 in place of the 7 that belongs to the newer race.
  Game::Frames(31);
  CHECK(SaveManager::privateData().racePoints->points == 7);
}

// Tells whether the reminder for a race's last day is among those that are planned. It is expected
// only once the player has joined.
static bool RingsForRace() {
  return std::ranges::any_of(Reminders::All(), [](const LocalNotificationData& reminder) {
    return reminder.id == static_cast<int>(LocalNotificationID::Tournament24HrLeft);
  });
}

TEST_CASE("A race goes from its first level to the prize, and pays each thing once") {
  TurnTo(DateTime(2026, 3, 2, 12));
  Racer racer;
  const std::string id = "tournament_20260302";
  auto race = racer.Load();
  REQUIRE(race);
  REQUIRE(race->myTournamentData);
  CHECK_FALSE(race->HasRoom());
  CHECK_FALSE(RingsForRace());
  CHECK(Racer::Join("no such thing") == 404);
  // Depends on the settings: if the race wants progress first, joining is refused with 403 until a
  // level is won. That win meets a target but earns no race points, hence the empty earning.
  if (race->settings.progressRequiredToJoin > 0) {
    CHECK(Racer::Join(id) == 403);
    racer.Win();
    CHECK(Tournaments().GetEarning().empty());
    CHECK(Tournaments().wonTarget == "drill");
  }
  const PrivateData& player = SaveManager::privateData();
  // Joining again is answered like the first time, but changes nothing: still 50 players, no
  // points, and 30 minutes of free lives instead of 60. The rounding takes care of the moments
  // that pass between joining and checking.
  for (int times = 0; times < 2; ++times) {
    CHECK(Racer::Join(id) == 200);
    race = racer.Load();
    CHECK(race->HasRoom());
    CHECK(race->ranking.size() == 50);
    CHECK(race->myTournamentData->progress == 0);  // what led here was of another kind
    CHECK(std::round((player.infiniteLife - outside->now()) / 60) == 30);
  }
  CHECK(RingsForRace());
  const int before = race->Place();
  for (int levels = 0; levels < 10; ++levels) racer.Win();
  race = racer.Load();
  const int points = race->myTournamentData->progress;
  CHECK(points > 0);
  // A smaller place is a better one.
  CHECK(race->Place() < before);
  SaveManager::publicData().tournamentParticipated.clear();  // another device's record, without the race
  race = racer.Load();
  CHECK(race->myTournamentData->progress == points);

  TurnTo(DateTime(2026, 4, 14));  // the prize waits for weeks
  racer.Restart();
  race = racer.Load();
  REQUIRE(race->Rank() > 0);
  const auto rewards = Utilities::ParseRegular(TournamentPrizes::OfPlace(*race, race->Rank()));
  // Takes the first reward as the coins, and 0 if the place wins nothing, so the checks below hold
  // for either outcome.
  const int coins = rewards.empty() ? 0 : rewards.front().amount;
  const double had = SaveManager::privateData().totalCoins;
  const TournamentLeague league = TournamentPrizes::League();
  // Three taps without a frame between them: the second and third come before any answer to the
  // first, and still only one prize may be paid.
  for (int taps = 0; taps < 3; ++taps) TournamentPrizes::Claim(*race, {});
  Game::Frames(0.5f);
  CHECK(SaveManager::privateData().totalCoins == had + coins);
  // `league` was read before claiming, since claiming moves the player. The race itself is gone
  // from the manager by now, but `race` still holds it.
  CHECK(TournamentPrizes::League() == TournamentPrizes::LeagueAfter(league, race->Rank()));
  CHECK_FALSE(Tournaments().GetTournamentData(id));
  racer.Restart();
  race = racer.Load();
  // A new run lists the race again, this time marked as claimed, and the coins haven't grown.
  CHECK(race->HasClaimed());
  CHECK(SaveManager::privateData().totalCoins == had + coins);
}

TEST_CASE("A race that was run by a clock that was ahead comes again, and pays for what is done then") {
  const std::string id = "tournament_20260309";
  TurnTo(DateTime(2026, 3, 9, 12));
  Racer racer;
  // Plays the whole race on 9 March with the given number of wins, claims on 12 March and returns
  // the coins that the claim brought. It turns the clock itself, so it can be called again after
  // the clock went back.
  const auto race = [&](int levels) {
    TurnTo(DateTime(2026, 3, 9, 12));
    racer.Restart();
    racer.Load(id);
    SaveManager::publicData().currentLeague = "Sapphire";  // there the room has the same name again
    REQUIRE(Racer::Join(id) == 200);
    racer.Load(id);
    while (levels-- > 0) racer.Win();
    TurnTo(DateTime(2026, 3, 12));
    racer.Restart();
    const auto ended = racer.Load(id);
    const double coins = SaveManager::privateData().totalCoins;
    TournamentPrizes::Claim(*ended, {});
    Game::Frames(1);
    return SaveManager::privateData().totalCoins - coins;
  };
  CHECK(race(60) > 0);
  // Three weeks before the race. The first run is now in the future, and its points and its claim
  // must not count for the race when its day really comes.
  TurnTo(DateTime(2026, 2, 16, 12));
  racer.Restart();
  TurnTo(DateTime(2026, 2, 16, 14));
  racer.Load(id);
  int levels = 0;
  SUBCASE("nothing") {}
  SUBCASE("enough to win") { levels = 60; }
  // Without a level the second race pays nothing, although the first one had 60 wins in a room of
  // the same name. With 60 it pays again, although a prize was claimed before.
  CHECK((race(levels) > 0) == (levels > 0));
}

TEST_CASE("Who began to play with a single won level hears of races with the next one") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  // Sets the level, reports a visit at home and tells whether the game knows of races afterwards.
  // Starting with level 1 and coming home with 1 brings none, coming home with 2 does.
  const auto comeHome = [](int levels) {
    SaveManager::publicData().currentLevelPlayed = levels;
    Feature::Tell(&Feature::Moments::onHomeVisit);
    Game::Frames(0.3f);
    return !Tournaments().tournamentDataDict.empty();
  };
  SaveManager::publicData().currentLevelPlayed = 1;
  Core::Instance()->InitInternetRequiredManagers({});
  Game::Frames(0.3f);
  CHECK_FALSE(comeHome(1));
  CHECK(comeHome(2));
}

TEST_CASE("Who joins a race and closes its window before the answer is in it all the same") {
  TurnTo(DateTime(2026, 3, 2, 12));
  Racer racer;
  racer.ComeToRace();
  HttpClient::Trouble trouble;
  // One unit of delay is shorter than the two that run below, so the answer arrives while no
  // window is there to receive it. In the other case the cloud has let the player in, but the game
  // has to find that out by itself.
  SUBCASE("that comes late") { trouble.delay = 1; }
  SUBCASE("that never comes") { trouble.answerIsLost = true; }
  *HttpClient::trouble = [trouble](const HttpRequest& request) {
    return request.address.find("JoinTournament") != std::string::npos ? trouble : HttpClient::Trouble{};
  };
  World::Find<WTournament>()->OnButtonClick("enter");
  Windows().CloseAllWindow();
  Game::Frames(2);
  CHECK(Tournaments().GetTournamentData("tournament_20260302")->HasRoom());
}

TEST_CASE("A race whose entry couldn't be read is asked for again, so that no level is in vain") {
  TurnTo(DateTime(2026, 3, 2, 12));
  Racer racer;
  // Collects errors from here on. A lost connection is an ordinary event, so the list has to be
  // empty at the end.
  const LogLines errors(Log::Level::Error);
  *HttpClient::trouble = [](const HttpRequest&) { return HttpClient::Trouble{.isLost = true}; };
  Feature::Tell(&Feature::Moments::onHomeVisit);
  Game::Frames(0.5f);
  const auto race = Tournaments().GetTournamentData("tournament_20260302");
  // The race is listed, but without the player's entry it can't take points. After the wait it has
  // asked again by itself, with no further visit at home.
  CHECK_FALSE(race->EarnsPoints());
  *HttpClient::trouble = {};
  Game::Frames(11);
  CHECK(race->EarnsPoints());
  CHECK(errors.lines.empty());
}

TEST_CASE("A room that lacks the player for a moment is read again, also if the scene changes then") {
  TurnTo(DateTime(2026, 3, 2, 12));
  Racer racer;
  racer.Load();
  racer.Win();
  REQUIRE(Racer::Join("tournament_20260302") == 200);
  *HttpClient::trouble = [](const HttpRequest& request) {
    const bool isRoom = request.address.find("roomIds") != request.address.npos;
    // An empty object is a valid answer, only without the player in it. Other requests get no
    // made-up answer and reach the cloud.
    return HttpClient::Trouble{.answer = isRoom ? std::optional<std::string>("{}") : std::nullopt};
  };
  const auto race = racer.Load();
  *HttpClient::trouble = {};
  Tweens::KillAllBut(*Core::globalTweens, {});  // as a change of scene does
  // The second reading has to survive the tweens that were just stopped, or the player would never
  // get a place.
  Game::Frames(2);
  CHECK(race->Place() > 0);
}

TEST_CASE("Who is let into a race but hears nothing of its room is told so") {
  TurnTo(DateTime(2026, 3, 2, 12));
  Racer racer;
  racer.ComeToRace();
  *HttpClient::trouble = [](const HttpRequest& request) {
    // Joining works and only reading the room fails. After the long wait the race's window has to
    // be gone and a message has to stand in its place.
    return HttpClient::Trouble{.isLost = request.address.find("roomIds") != std::string::npos};
  };
  World::Find<WTournament>()->OnButtonClick("enter");
  Game::Frames(32);
  CHECK_FALSE(World::Find<WTournament>());
  CHECK(World::Find<WInfo>());
}

TEST_CASE("Last month's first wears the medal at the first look into a race, too") {
  TurnTo(DateTime(2026, 3, 2, 12));
  Racer racer;
  const std::string id = "tournament_20260302";
  racer.Load();
  racer.Win();
  REQUIRE(Racer::Join(id) == 200);
  const auto race = racer.Load();
  // Static, so that the callback can fill it without holding on to a local variable of this test.
  static RunState<std::string> first;
  Leaderboards::Fetch(Leaderboards::LastMonth(), 3, {Core::Instance(), [](std::optional<LeaderboardData> month) {
                                                       *first = month->leaderboard->front().id;
                                                     }});
  Game::Frames(0.3f);
  REQUIRE_FALSE(first->empty());
  Feature::Tell(&Feature::Moments::onRecordReplaced);  // the list has to be read again
  racer.Load();
  // Puts last month's first into this race's list, as there has to be a row that can wear the
  // medal.
  race->ranking.push_back({.userId = *first});
  *HttpClient::trouble = [](const HttpRequest&) { return HttpClient::Trouble{.delay = 0.3f}; };
  Windows().ShowWindow("Decor/WTournament", id);
  // Shorter than the delay of 0.3, so the window is open while the month's list is still on its
  // way. The medal has to be added to the finished window once the list arrives.
  Game::Frames(0.2f);
  CHECK_FALSE(World::Find<MonthMedal>());
  Game::Frames(1);
  CHECK(World::Find<MonthMedal>());
}

TEST_CASE("The last one of a race is shown a way down to a lower league, and none in the lowest") {
  TurnTo(DateTime(2026, 3, 2, 12));
  Racer racer;
  const std::string id = "tournament_20260302";
  // A room has 50 players, so 50 is the last place, well beyond 35, after which a league is lost.
  REQUIRE(racer.LoadEnded(id)->Rank() == 50);
  for (const std::string league : {"Wooden", "Silver"}) {
    CAPTURE(league);
    SaveManager::publicData().currentLeague = league;
    SceneObject* window = Windows().ShowWindow("Decor/WTournament", id);
    Game::Frames(1);
    REQUIRE(window->Find("Result")->IsActive());
    const SceneObject* card = window->Find("Result")->FindBelow("League Card");
    // Wooden has nothing below it, so neither the old league nor the arrow is shown. From Silver
    // both are there.
    CHECK(card->Find("Old")->IsActive() == (league == "Silver"));
    CHECK(card->Find("Arrow")->IsActive() == (league == "Silver"));
    CHECK(card->Find("Arrow")->Get<Image>()->color == Color::Parse("#F0505A", {}));
    // Removed before the next round, so that a new window is built with the other league.
    window->Destroy();
    Game::Frames(0.1f);
  }
}

TEST_CASE_FIXTURE(Fixture, "Who has reached the highest league isn't sent on to a higher one") {
  auto* window = Windows().ShowWindow("Decor/WLeagueInfo")->Get<WLeagueInfo>();
  // The new league comes first and the old one second.
  window->Init(TournamentLeague::Gold, TournamentLeague::Silver);
  CHECK(window->object->FindBelow("Description")->Get<Text>()->text ==
        "You've moved up! Keep your pace and go for the highest league.");
  window->Init(TournamentLeague::Sapphire, TournamentLeague::Gold);
  CHECK(window->object->FindBelow("Description")->Get<Text>()->text == "You've made it to the highest league. Great!");
}

TEST_CASE("Without a connection the result of a race can be left, and comes again") {
  TurnTo(DateTime(2026, 3, 2, 12));
  Racer racer;
  const std::string id = "tournament_20260302";
  racer.LoadEnded(id);
  const auto show = [&] {
    Windows().ShowWindow("Decor/WTournament", id);
    Game::Frames(1);
    return World::Find<WTournament>();
  };
  const auto canClose = [] {
    return World::Find<WTournament>()->object->Find("Result")->FindBelow("CloseButton")->IsActive();
  };
  show();
  // While the cloud can be reached, claiming is the only way out. The button to close appears
  // after a claim has failed.
  CHECK_FALSE(canClose());
  racer.cloud.Stop();
  Game::Frames(1);
  World::Find<WTournament>()->OnButtonClick("claim");
  Game::Frames(1);
  CHECK(canClose());
  Windows().CloseActiveWindow();  // which tells why
  Game::Frames(1);
  // The first close took away the message on top, this one closes the race itself. Nothing was
  // claimed, so opening it again has to work.
  Windows().CloseActiveWindow();
  Game::Frames(1);
  CHECK_FALSE(World::Find<WTournament>());
  CHECK(show());
}

namespace {

// Who races for both kinds of prizes on two devices, and pays ten coins to get in.
struct Twice {
  static constexpr const char* id = "tournament_20260309";
  // None once its prize has been claimed in this run.
  static std::shared_ptr<TournamentData> Race() { return Tournaments().GetTournamentData(id); }

  void Open(int number) {
    // Ten seconds in milliseconds. Without this step two records from different devices could bear
    // the same time, and it wouldn't be clear which one is newer.
    present += 10'000;  // the newest record counts
    devices[number].Open();
    SaveManager::publicData().currentLevelPlayed = 36;
    SaveManager::SaveGame();
    Tournaments().Init({});
    Game::Frames(0.2f);
    // Set at each opening, because Init reads the settings anew and the cloud's own price would be
    // back.
    Race()->settings.tournamentRequirements.tournamentCostRequirements = {"10 money"};
    Load();
  }
  static void Load() {
    if (Race()) Race()->LoadMyProgressInThisTournament(false);
    Game::Frames(0.3f);
  }
  // As the window does at each opening.
  static void ClaimNextStep() {
    // Race() must not be null here, so this is for times before the result is claimed. ClaimResult
    // does check, as it is called again after it has paid.
    if (TournamentPrizes::IsStepDue(*Race())) TournamentPrizes::ClaimStep(*Race(), {});
  }
  static void ClaimResult() {
    if (Race() && Race()->Rank() > 0 && !Race()->HasClaimed()) TournamentPrizes::Claim(*Race(), {});
  }
  // Some visits in which anything may be lost, and the game may end at any moment.
  template <class Act>
  void PlayBadly(std::minstd_rand& random, int visits, const Act& act) {
    // True in about `percent` of a hundred calls. Device, network, acts and pauses draw from the
    // same generator, so a seed gives the same order of draws again.
    const auto chance = [&random](unsigned percent) { return random() % 100 < percent; };
    for (; visits > 0; --visits) {
      const int number = static_cast<int>(random() % 2);
      Open(number);
      Device::SpoilNetwork(chance);
      for (int acts = 4; acts > 0; --acts) {
        act(random() % 4);
        // Pauses run from 0 to 0.45 in steps of 0.05, and in about three of ten cases there is
        // none. So the next act often comes while answers are still on their way.
        if (chance(70)) Game::Frames(static_cast<float>(random() % 10) / 20);
      }
      devices[number].Close(chance(50));
    }
  }

  CloudFixture cloud{[] { return present.load(); }};
  Device devices[2]{Device(cloud.address), Device(cloud.address)};
};

// Adds up the rewards of one kind: of "20 money" and "5 gem" the sum for "money" is 20. atoi reads
// the number in front and stops at the space; other kinds are skipped.
int Sum(const std::vector<std::string>& rewards, std::string_view kind) {
  int sum = 0;
  for (const std::string& reward : rewards)
    if (reward.ends_with(kind)) sum += std::atoi(reward.c_str());
  return sum;
}

}  // namespace

namespace {

// Somebody who has won a level for a race while the cloud heard nothing of races, and has put the first device down.
struct Unheard : Twice {
  Unheard() {
    TurnTo(DateTime(2026, 3, 9, 12));
    Open(0);
    REQUIRE(Racer::Join(id) == 200);
    Load();
    *HttpClient::trouble = [](const HttpRequest& request) {
      // Loses just the requests that carry points. Other requests, the saved record among them,
      // get through, so the points are known to the record but not to the race.
      return HttpClient::Trouble{.isLost = request.body.find("/progress") != std::string::npos};
    };
    ++SaveManager::publicData().currentLevelPlayed;
    Racer::Win();
    SaveManager::SaveGame();
    Game::Frames(0.5f);
    *HttpClient::trouble = {};
    // Makes sure that the tests begin with points the cloud hasn't heard of; otherwise they would
    // pass without showing anything.
    CHECK(PointsInCloud() == 0);
    devices[0].Close(false);
  }
  static nlohmann::json PointsInCloud() { return CloudGame::Read(Race()->MyPath() + "/progress"); }
};

}  // namespace

TEST_CASE_FIXTURE(Unheard,
                  "What one device couldn't tell of a race, the next one does, and adds its own levels to it") {
  Open(1);
  // The second device hasn't won anything yet, so these 500 can only come from the first one's
  // record. Its own level then makes 1000, added and not put in their place.
  CHECK(PointsInCloud() == 500);
  Racer::Win();
  CHECK(PointsInCloud() == 1000);
  devices[1].Close(false);
}

TEST_CASE_FIXTURE(Unheard, "Prizes that points have reached without a connection are paid after the race, too") {
  // The race is over by now, as the rank below confirms, yet the step that was reached during it
  // still has to be paid.
  TurnTo(DateTime(2026, 3, 11, 0, 5));
  Open(0);
  const double coins = SaveManager::privateData().totalCoins;
  CHECK(Race()->Rank() > 0);
  ClaimNextStep();
  Game::Frames(0.5f);
  CHECK(SaveManager::privateData().totalCoins > coins);
  devices[0].Close(false);
}

TEST_CASE("A tournament takes its price once and pays each prize once, whatever is lost, killed or tapped again") {
  const char* wanted = std::getenv("SEQUENCES");
  // Four seeds unless the variable SEQUENCES asks for another number.
  for (int seed = 1; seed <= (wanted ? std::atoi(wanted) : 4); ++seed) {
    CAPTURE(seed);
    std::minstd_rand random(static_cast<unsigned>(seed));
    TurnTo(DateTime(2026, 3, 9, 12));
    Twice player;
    player.Open(0);
    SaveManager::privateData().totalCoins = 1000;
    SaveManager::privateData().totalGems = 0;
    SaveManager::SaveGame();
    Game::Frames(0.3f);
    player.devices[0].Close(false);

    player.PlayBadly(random, 8, [](unsigned act) {
      // Joins whenever the game doesn't know of a room, so after a lost answer it may ask several
      // times. The price must be taken only once all the same.
      if (act == 0 && !Twice::Race()->HasRoom()) Racer::Join(Twice::id);
      if (act == 1) Twice::Load();
      if (act == 2) Racer::Win();
      if (act != 0) Twice::ClaimNextStep();
    });
    // The 1000 coins from the start less the price of 10. A player who never got in during the bad
    // visits joins in the first good one, so the price is due in either case.
    int coins = 990, gems = 0;
    for (int turn = 0; turn < 4; ++turn) {
      player.Open(turn % 2);
      if (!Twice::Race()->HasRoom()) Racer::Join(Twice::id);
      Twice::Load();
      for (int steps = 0; steps < 6; ++steps) {
        Twice::ClaimNextStep();
        Game::Frames(0.2f);
      }
      // Checks only in the last turn, when each device has been opened twice without trouble and
      // both have had the chance to learn what the other did.
      if (turn == 3) {
        const TournamentData& race = *Twice::Race();
        int reached = 0;
        for (const TournamentProgressPrize& step : race.settings.tournamentProgressPrizes) {
          // Relies on the steps being listed by rising target: the first one out of reach ends the
          // count. `reached` is thus also the number of steps that must have been claimed.
          if (race.myTournamentData->progress < step.GetProgressTarget()) break;
          ++reached;
          coins += Sum(TournamentPrizes::Reduced(race, step.prizes), "money");
          gems += Sum(TournamentPrizes::Reduced(race, step.prizes), "gem");
        }
        CHECK(race.myTournamentData->progressClaimed == reached);
        CHECK(SaveManager::privateData().totalCoins == coins);
        CHECK(SaveManager::privateData().totalGems == gems);
        // The 13 openings so far add ten seconds each, a little over two minutes. One joining
        // therefore leaves between 30 and 40 minutes after noon, while a second one would bring
        // about 60.
        const double lives = SaveManager::privateData().infiniteLife - DateTime(2026, 3, 9, 12);
        CHECK(lives >= 30 * 60);
        CHECK(lives < 40 * 60);  // for joining once
      }
      player.devices[turn % 2].Close(false);
    }

    TurnTo(DateTime(2026, 3, 11, 0, 5));
    player.Open(0);
    const int rank = Twice::Race()->Rank();
    REQUIRE(rank > 0);
    const std::vector<std::string> won = TournamentPrizes::OfPlace(*Twice::Race(), rank);
    // Worked out before anybody claims, because the claim changes the league from which this
    // starts.
    const TournamentLeague league = TournamentPrizes::LeagueAfter(TournamentPrizes::League(), rank);
    player.devices[0].Close(false);
    player.PlayBadly(random, 4, [](unsigned) { Twice::ClaimResult(); });
    for (int turn = 0; turn < 4; ++turn) {
      player.Open(turn % 2);
      Twice::ClaimResult();
      Game::Frames(0.5f);
      // By the third turn both devices have been opened once without trouble, so the prize must
      // have been paid by then, and a further claim must add nothing.
      if (turn > 1) {
        CHECK(SaveManager::privateData().totalCoins == coins + Sum(won, "money"));
        CHECK(SaveManager::privateData().totalGems == gems + Sum(won, "gem"));
        CHECK(TournamentPrizes::League() == league);
      }
      player.devices[turn % 2].Close(false);
    }
  }
}

TEST_CASE("Who plays a week on two devices in turn finds on each what was done on the other") {
  TurnTo(DateTime(2026, 3, 9, 7));
  CloudFixture cloud([] { return present.load(); });
  Device devices[]{Device(cloud.address), Device(cloud.address)};
  const std::string id = "tournament_20260309";
  int level = 36;
  double coins = 1000;
  int gems = 0, presents = 0;
  // Twelve hours in milliseconds, so 14 visits make a week, and each device is opened once a day.
  for (int visit = 0; visit < 14; ++visit, present += 12 * 3'600'000) {
    CAPTURE(visit);
    Device& device = devices[visit % 2];
    device.Open();
    PlayerData& player = SaveManager::playerData();
    if (visit == 0) {
      player.publicData.currentLevelPlayed = level;
      player.privateData.totalCoins = coins;
      player.privateData.totalGems = gems;
      SaveManager::SaveGame();
    }
    // Looked at before anything else happens in this run, so the numbers can only come from what
    // the other device saved.
    CHECK(player.publicData.currentLevelPlayed == level);
    CHECK(player.privateData.totalCoins == coins);
    CHECK(player.privateData.totalGems == gems);

    Mails().Init();
    Tournaments().Init({});
    Game::Frames(0.3f);
    auto race = Tournaments().GetTournamentData(id);
    REQUIRE(race);
    race->LoadMyProgressInThisTournament(false);
    Game::Frames(0.3f);
    if (visit == 0) {
      CHECK(Racer::Join(id) == 200);
      race->LoadMyProgressInThisTournament(false);
      Game::Frames(0.3f);
    }
    CHECK(race->HasRoom());
    // The race is over by visit 4, on 11 March at seven, which is where the prize is claimed. From
    // visit 5 on the claim has to be known, also on the device that didn't make it.
    CHECK(race->HasClaimed() == (visit > 4));
    if (race->Rank() > 0 && !race->HasClaimed()) TournamentPrizes::Claim(*race, {});
    // Goes through a copy, since taking a present may change the list of mails during the loop.
    for (const MailManager::Group& mail : std::vector(Mails().Mails)) {
      if (mail.front().type != MailType::GIFT) continue;
      ++presents;
      Presents::Take(mail.front(), {});
    }
    for (int won = 0; won < 2; ++won) {
      Coins().Add(30, false, {}, {}, "level_complete");
      ++player.publicData.currentLevelPlayed;
      SaveManager::SaveGame();
      Racer::Win();
    }
    Game::Frames(0.5f);
    level += 2;
    CHECK(player.publicData.currentLevelPlayed == level);
    // Two levels bring 2 × 30 = 60 coins for certain. Presents and the race's prize may add more,
    // so the exact sum is carried over to the next visit instead.
    CHECK(player.privateData.totalCoins >= coins + 60);
    coins = player.privateData.totalCoins;
    gems = player.privateData.totalGems;
    device.Close(false);
  }
  CHECK(presents > 0);
}
