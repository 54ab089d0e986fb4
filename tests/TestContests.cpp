/*
 * Follows weekly contests from both ends: first against a bare cloud, then with a whole game
 * talking to one. In the cloud's cases a desk's clock is moved through the stages: designs on day
 * 0, votes on day 3, a winner on day 5, the next contest on day 7. The game's cases set the
 * cloud's clock and the game's, and run frames so that requests are answered. Several break
 * connections, restart the game or come back late, and check that prizes arrive exactly once.
 */
#include <algorithm>
#include <atomic>
#include <chrono>
#include <map>

#include "CloudDesk.h"
#include "CloudGame.h"
#include "SentPhoto.h"
#include "Winner.h"
#include "backend/http/HttpClient.h"
#include "cloud/FunctionResult.h"
#include "cloud/functions/Contests.h"
#include "economy/currencies/GemsManager.h"
#include "engine/Clock.h"
#include "engine/Image.h"
#include "engine/SoundClip.h"
#include "engine/Text.h"
#include "engine/Vault.h"
#include "foundation/Outside.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/FreeDecorSceneController.h"
#include "freedecor/contest/ContestEntry.h"
#include "freedecor/contest/VotingService.h"
#include "freedecor/contest/WVotingResult.h"
#include "shell/AudioManager.h"
#include "shell/Feature.h"
#include "shell/SceneID.h"
#include "shell/title/StartGame.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/DecorSceneController.h"

using namespace std::chrono;

namespace {

const Function lastWinner("test-winner", [](const Function::Call& call) -> Function::Result {
  // With no winner the answer's data is null.
  return {.data = Contests::LastWinner(call.tree, call.now).value_or(nullptr)};
});

// The judges' stars for the caller's design.
const Function judge("test-judge", [](const Function::Call& call) -> Function::Result {
  call.Write({{"contests/judged/" + call.Text("votingId") + "/" + call.caller, call.arguments["stars"]}});
  return {};
});

constexpr std::int64_t oneDay = 24LL * 3600 * 1000;
// On which a contest begins.
const DateTime monday = DateTime::FromUnixMilliseconds(
    duration_cast<milliseconds>(sys_days(2027y / March / 1).time_since_epoch()).count() + oneDay / 2);

// A cloud on a Monday on which a contest begins.
struct ContestDesk : CloudDesk {
  ContestDesk() {
    now = duration_cast<milliseconds>(sys_days(2027y / March / 1).time_since_epoch()).count() + oneDay / 2;
    // The base's cloud is given up for one that starts with the clock already on that Monday.
    cloud.reset();
    std::string error;
    cloud = Cloud::Open({.data = folder.path, .content = Files::Built() + "/bundles", .now = [this] { return now; }},
                        error);
    REQUIRE(cloud);
    for (const char* who : {"ann", "bob"}) Join(who);
  }
  void Wait(int days) {
    now += days * oneDay;
    // After the jump these two are renewed; a test that goes on with other players renews them
    // itself, as the judge lambda does.
    for (const char* who : {"ann", "bob"}) Renew(who);
  }
  nlohmann::json Read(const std::string& path) { return Ask("ann", "GET", "/tree/" + path + ".json"); }
  std::string Contest() {
    const nlohmann::json settings = Read("freeDecor/votingGP/settings");
    // On const JSON a missing key is undefined behaviour, so a setting needs internalTesting. If
    // no setting has it false, the result is an empty text.
    for (const auto& [id, setting] : settings.items())
      if (!setting["internalTesting"]) return id;
    return "";
  }
  nlohmann::json Call(const std::string& who, const std::string& function, const nlohmann::json& arguments) {
    return Ask(who, "POST", "/functions/" + function, arguments.dump());
  }
};

}  // namespace

TEST_CASE("A week's contest takes designs, then votes, then gives prizes") {
  ContestDesk desk;
  const std::string id = desk.Contest();
  CHECK(id.ends_with("_2027_9"));
  const std::string rows = "freeDecor/votingGP/" + id + "/submissions";
  const std::size_t first = desk.Read(rows).size();
  CHECK(first > 3);
  // Votes aren't open while designs are still taken.
  CHECK(desk.Call("ann", "GetVotingDataGP", {{"votingId", id}, {"voteCount", 10}}) == 403);

  desk.Wait(3);
  const nlohmann::json designs = desk.Call("ann", "GetVotingDataGP", {{"votingId", id}, {"voteCount", 10}});
  REQUIRE(designs.contains("data"));
  CHECK(designs["data"].size() == 10);
  nlohmann::json votes;
  // The right side is worked out before the key is added: sizes 0, 1, 2 give true, false, true.
  // The first player in key order, who is voted for below, thus starts with true.
  for (const auto& [player, row] : designs["data"].items()) votes[player] = votes.size() % 2 == 0;
  CHECK(desk.Call("ann", "SendVotingDataGP", {{"votingId", id}, {"data", votes}}).contains("data"));
  // Once voting has begun the contest is filled up to 40 designs.
  CHECK(desk.Read(rows).size() == 40);

  // One vote for each voter and design: a second one replaces it.
  const std::string voted = votes.begin().key();
  const auto row = [&] { return desk.Read(rows + "/" + voted); };
  const nlohmann::json once = row();
  for (int i = 0; i < 100; ++i)
    desk.Call("ann", "SendVotingDataGP", {{"votingId", id}, {"data", {{voted, votes[voted]}}}});
  CHECK(row() == once);
  // Turned round from true to false: the stars change, but the voter was already counted, so
  // totalViews doesn't.
  desk.Call("ann", "SendVotingDataGP", {{"votingId", id}, {"data", {{voted, votes[voted] != true}}}});
  CHECK(row()["starRate"] != once["starRate"]);
  CHECK(row()["totalViews"] == once["totalViews"]);

  // Many vote for one: then it wins, also on the start screen.
  for (int i = 0; i < 100; ++i) {
    // Joining again under the same name makes a new player, so these are a hundred voters and not
    // one.
    desk.Join("voter");
    desk.Call("voter", "SendVotingDataGP", {{"votingId", id}, {"data", {{voted, true}}}});
  }

  desk.Wait(2);
  CHECK(desk.Call("ann", "test-winner", {})["data"]["playerId"] == voted);
  const nlohmann::json ended = desk.Read(rows);
  // starRate is a negative number, the more stars the smaller, so the winner has the least.
  for (const auto& [player, row] : ended.items()) CHECK(row["starRate"] >= ended[voted]["starRate"]);
  CHECK(desk.Call("ann", "SendVotingDataGP", {{"votingId", id}, {"data", votes}}) == 403);
  desk.Wait(2);
  CHECK(desk.Contest() != id);
}

TEST_CASE("Guests of one address don't decide what a design is worth") {
  ContestDesk desk;
  const std::string id = desk.Contest(), rows = "freeDecor/votingGP/" + id + "/submissions";
  desk.Wait(3);
  const std::string design = desk.Read(rows).items().begin().key();
  const auto vote = [&](const std::string& who, bool isChosen) {
    const nlohmann::json votes{{"votingId", id}, {"data", {{design, isChosen}}}};
    CHECK(desk.Call(who, "SendVotingDataGP", votes).is_object());
  };
  const auto seen = [&] { return desk.Read(rows + "/" + design)["totalViews"].get<int>(); };
  // Turned positive, so that more means better in the checks below.
  const auto stars = [&] { return -desk.Read(rows + "/" + design)["starRate"].get<double>(); };
  const int before = seen();
  const double good = stars();
  desk.sender = "10.0.0.9";
  for (int i = 0; i < 50; ++i) {
    desk.Join("guest" + std::to_string(i));
    vote("guest" + std::to_string(i), false);
  }
  // Of 50 guests at one address five count: guest0 to guest4.
  CHECK(seen() == before + 5);
  CHECK(stars() > good - 1);
  // Those who count may still think better of it.
  const double bad = stars();
  // guest49 came after those five, so a change of mind has no effect; guest4, the fifth, still
  // moves the stars.
  vote("guest49", true);
  CHECK(stars() == bad);
  vote("guest4", true);
  CHECK(stars() > bad);
  // Another address has a count of its own, so ann's vote is the sixth.
  desk.sender = "10.0.0.8";
  vote("ann", true);
  CHECK(seen() == before + 6);
}

TEST_CASE("Everybody sees the picture of a winner for whom others voted, at two more addresses") {
  ContestDesk desk;
  const std::string id = desk.Contest(), photo = Vault::ToBase64(SentPhoto());
  const auto judge = [&](const std::string& who, int stars) {
    desk.Renew(who);
    desk.Call(who, "test-judge", {{"votingId", id}, {"stars", stars}});
  };
  for (const auto& [who, address] : {std::pair("alone", "10.0.0.1"), {"loved", "10.0.0.2"}, {"here", ""}}) {
    desk.sender = address;
    const nlohmann::json picture{{"imagebinary", photo}, {"userid", desk.Join(who)}, {"votingid", id}};
    REQUIRE(desk.Ask(who, "POST", "/images/user/submit_voting", picture.dump())["success"] == true);
  }
  desk.Wait(3);
  const auto vote = [&](const char* address, const char* who) {
    desk.sender = address;
    desk.Join("voter");
    const nlohmann::json votes{{desk.players[who]["id"].get<std::string>(), true}};
    CHECK(desk.Call("voter", "SendVotingDataGP", {{"votingId", id}, {"data", votes}}).is_object());
  };
  for (const char* address : {"10.0.0.1", "10.0.0.1", "10.0.0.3", "10.0.0.3"}) vote(address, "alone");
  for (const char* address : {"10.0.0.1", "10.0.0.3"}) vote(address, "loved");
  judge("alone", 30);
  judge("here", 20);
  judge("loved", 10);
  desk.Wait(2);
  const auto winner = [&] { return desk.Call("ann", "test-winner", {})["data"]["playerId"]; };
  CHECK(winner() == desk.players["here"]["id"]);
  // The winner is worked out anew at each call: with 1 star here falls behind loved's 10, while
  // alone's 30 still don't count.
  judge("here", 1);
  CHECK(winner() == desk.players["loved"]["id"]);
}

TEST_CASE("However many designs there are, each is offered to voters as often as the others, and all of them grow") {
  ContestDesk desk;
  const std::string id = desk.Contest(), rows = "freeDecor/votingGP/" + id + "/submissions";
  constexpr int players = 120, simulated = 40;
  const std::string photo = Vault::ToBase64(SentPhoto());
  for (int i = 0; i < players; ++i) {
    const std::string who = "player" + std::to_string(i);
    const nlohmann::json picture{{"imagebinary", photo}, {"userid", desk.Join(who)}, {"votingid", id}};
    CHECK(desk.Ask(who, "POST", "/images/user/submit_voting", picture.dump())["success"] == true);
  }
  desk.Wait(3);
  std::map<std::string, int> offered;
  // 160 designs at ten a call need 16 calls for one round, so 48 calls offer each of them exactly
  // three times.
  for (int i = 0; i < (players + simulated) / 10 * 3; ++i) {
    desk.now += 1000;
    const nlohmann::json designs = desk.Call("ann", "GetVotingDataGP", {{"votingId", id}});
    for (const auto& [player, row] : designs["data"].items()) ++offered[player];
  }
  CHECK(offered.size() == players + simulated);
  for (const auto& [player, times] : offered) CHECK(times == 3);
  desk.Wait(2);
  const nlohmann::json designs = desk.Read(rows);
  // Ann asked for designs but sent no vote, so these views were added by the cloud itself.
  for (const nlohmann::json& row : designs) CHECK(row["totalViews"] > 100);
  CHECK(designs.size() == players + simulated);
}

// None of these devices has the catalogue of furniture.
TEST_CASE("Guests of one address don't fill what voters see") {
  ContestDesk desk;
  const std::string id = desk.Contest(), photo = Vault::ToBase64(SentPhoto());
  const auto enter = [&](const std::string& who) {
    const nlohmann::json picture{{"imagebinary", photo}, {"userid", desk.Join(who)}, {"votingid", id}};
    REQUIRE(desk.Ask(who, "POST", "/images/user/submit_voting", picture.dump())["success"] == true);
  };
  enter("honest");
  desk.sender = "10.0.0.9";
  for (int i = 0; i < 200; ++i) enter("guest");
  desk.sender = "";
  desk.Wait(3);
  int times = 0;
  for (int i = 0; i < 40; ++i)
    times += desk.Call("ann", "GetVotingDataGP", {{"votingId", id}})["data"].contains(desk.players["honest"]["id"]);
  // 40 calls show 400 designs. If all 201 entries took equal turns, the honest one would come
  // about twice, so four times shows that many of the guests' entries are left out.
  CHECK(times >= 4);
}

TEST_CASE("A contest's prizes come once, whatever is tapped twice, lost on the way or killed") {
  // The cloud reads this clock while the test sets it, hence atomic.
  std::atomic<std::int64_t> now;
  // Each run is later than the last one.
  auto turn = [&now, runs = 0](int date) mutable {
    // Adds one more minute at each call, so that two turns to the same date still go forward: the
    // third call for one Saturday is later than the second.
    now = duration_cast<milliseconds>(sys_days(2027y / March / date).time_since_epoch()).count() + oneDay / 2 +
          60'000 * ++runs;
    Clock::SetUtcNow(DateTime::FromUnixMilliseconds(now));
  };
  turn(1);
  CloudFixture cloud([&now] { return now.load(); });
  int monday = -6;
  for (const std::string trouble : {"none", "request", "answer", "kill"}) {
    CAPTURE(trouble);
    // The four troubles take the contests of 1, 8, 15 and 22 March, all against the same cloud.
    monday += 7;
    turn(monday);
    CloudGame game(cloud.address);
    Clock::SetUtcNow(DateTime::FromUnixMilliseconds(now));
    VotingService::Instance()->FetchAllVotingSettingsData();
    Game::Frames(0.1f);
    SaveManager::publicData().currentLevelPlayed = 50;  // a game without a won level begins anew
    const VotingSetting* contest = VotingService::Instance()->Visible();
    REQUIRE(contest);
    // Copied, because contest points into the service's list, which is fetched anew after the
    // restart.
    const std::string id = contest->votingId;
    Winner::HandInDesign();

    turn(monday + 5);
    game.Restart();
    turn(monday + 5);
    VotingService::Instance()->FetchAllVotingSettingsData();
    Game::Frames(1);
    std::optional<VotingUserData> design;
    // Answered later, during the frames below; design stays empty until then.
    VotingService::Instance()->FetchOwnDesign(
        id, {VotingService::Instance(), [&design](bool, std::optional<VotingUserData> found) { design = found; }});
    Game::Frames(1);
    REQUIRE(design);
    const auto claim = [&] {
      Windows().ShowWindow("Decor/WVotingResult", WVotingResultData{id, design, false});
      Game::Frames(0.5f);
      // The window is looked up before each tap, since the first one may have closed it.
      for (int tap = 0; tap < 2; ++tap)
        if (auto* window = World::Find<WVotingResult>()) window->OnButtonClick("claim");
    };
    const auto restart = [&] {
      // The base's Restart is named outright, so that the clock can be set before Begin starts the
      // game again.
      game.Game::Restart();
      turn(monday + 5);
      game.Begin();
    };
    // Looked up at each use, so that no reference is kept over a restart.
    const auto record = []() -> const PrivateData& { return SaveManager::privateData(); };
    const int coins = record().totalCoins, gems = record().totalGems;
    const std::size_t pieces = record().freeDecorSaveDatas.size();
    *HttpClient::trouble = [&](const HttpRequest& request) {
      // A lost request never reaches the cloud; with a lost answer the cloud has given the prizes
      // and the game doesn't know. Other requests pass.
      const bool isClaim = request.address.ends_with("/Claim");
      return HttpClient::Trouble{.isLost = isClaim && trouble == "request",
                                 .answerIsLost = isClaim && trouble == "answer"};
    };
    claim();
    // Ends the game right after the taps, before another frame could handle an answer.
    if (trouble == "kill") restart();
    Game::Frames(1);
    if (trouble == "kill") CHECK(Gems().GetShownValue() == gems + 20);
    *HttpClient::trouble = {};
    Game::Frames(1);
    // Now without trouble: a second claim of the same contest must leave the sums as one claim
    // makes them, 100 coins, 20 gems and one piece.
    restart();
    VotingService::Instance()->FetchAllVotingSettingsData();
    Game::Frames(2);
    claim();
    Game::Frames(1);
    CHECK(record().totalCoins == coins + 100);
    CHECK(record().totalGems == gems + 20);
    CHECK(record().freeDecorSaveDatas.size() == pieces + 1);
    CHECK_FALSE(Windows().CurrentActiveWindow());  // home tells of prizes that came by themselves
  }
}

TEST_CASE("Who comes back when a contest is over gets its prizes all the same, and sees them once") {
  std::atomic<std::int64_t> now = monday.UnixMilliseconds();
  CloudFixture cloud([&now] { return now.load(); });
  CloudGame game(cloud.address);
  const auto come = [&now] {
    Clock::SetUtcNow(DateTime::FromUnixMilliseconds(now));
    VotingService::Instance()->FetchAllVotingSettingsData();
    Game::Frames(0.2f);
  };
  come();
  SaveManager::publicData().currentLevelPlayed = 50;
  // These two fields make the game take the player for one who took part and handed in.
  SaveManager::publicData().hasSubmitFreeDecorVoting = true;
  SaveManager::privateData().currentVotingId = VotingService::Instance()->Visible()->votingId;
  Winner::HandInDesign();
  const int coins = SaveManager::privateData().totalCoins, gems = SaveManager::privateData().totalGems;
  WVotingResult::ClaimLate();  // it still runs
  Game::Frames(1);
  CHECK(SaveManager::privateData().totalCoins == coins);

  // One start with a clock that is behind: then that contest isn't listed, and to the cloud it's yet to come.
  now -= 400 * oneDay;
  game.Restart();
  come();
  WVotingResult::ClaimLate();
  Game::Frames(1);

  // 400 days back and 407 forward make day 7, when the contest has ended.
  now += 407 * oneDay;
  game.Restart();
  for (int visit = 0; visit < 2; ++visit) {
    come();
    WVotingResult::ClaimLate();
    Game::Frames(1);
    CHECK(SaveManager::privateData().totalCoins == coins + 100);
    CHECK(SaveManager::privateData().totalGems == gems + 20);
    // The second visit comes without a restart, so telling of the prizes again would make this
    // two.
    CHECK(DecorSceneController::popUpActionList->size() == 1);
  }
}

TEST_CASE("A design that arrived before the game was closed counts, also for who comes back after its contest") {
  // doctest runs the whole case again for each subcase, with its own cloud and game. A day that is
  // listed twice checks that a second start adds nothing.
  std::vector<int> visits;  // on these days
  bool isInHurry = false;   // for the next contest's room
  SUBCASE("each day") { visits = {0, 1, 2, 7, 8}; }
  SUBCASE("after a week") { visits = {7, 7, 8}; }
  SUBCASE("after a week, and enters the next one before the cloud has told") {
    visits = {7, 8};
    isInHurry = true;
  }
  std::atomic<std::int64_t> now = monday.UnixMilliseconds();
  CloudFixture cloud([&now] { return now.load(); });
  CloudGame game(cloud.address);
  const auto come = [&now] {
    Clock::SetUtcNow(DateTime::FromUnixMilliseconds(now));
    Feature::Tell(&Feature::Moments::onHomeOnline);
    Game::Frames(1);
  };
  come();
  SaveManager::publicData().currentLevelPlayed = 50;
  ContestEntry::TakePart();
  // Remembers the sums from after TakePart; what follows is told as a difference.
  const auto gained = [coins = SaveManager::privateData().totalCoins, gems = SaveManager::privateData().totalGems] {
    return std::pair(SaveManager::privateData().totalCoins - coins, SaveManager::privateData().totalGems - gems);
  };
  // The game notes that a design is being sent, though none has arrived: that alone earns nothing.
  ContestEntry::NoteSending();
  come();  // nothing has arrived yet
  CHECK(gained() == std::pair(0., 0));
  Winner::HandInDesign();
  for (const int day : visits) {
    CAPTURE(day);
    now = monday.AddDays(day).UnixMilliseconds();
    game.Restart();
    if (isInHurry) {
      Clock::SetUtcNow(DateTime::FromUnixMilliseconds(now));
      VotingService::Instance()->FetchAllVotingSettingsData();
      Game::Frames(0.2f);
      *BackendManager::IsOnline = false;
      // On day 7 the prizes are still unclaimed and can't be claimed without a connection, so
      // entering is refused; by day 8 they have been claimed.
      CHECK(ContestEntry::TakePart() == (day > 7));  // not before the prizes are claimed
      *BackendManager::IsOnline = true;
      CHECK(ContestEntry::TakePart());
    }
    // A design is worth 10 gems, the contest 100 coins and 20 gems: before day 7 the gain is 0 and
    // 10, afterwards 100 and 30, or 100 and 20 in a hurry.
    come();
    // Whoever is in a hurry goes without the 10 gems for the design itself.
    CHECK(gained() == (day < 7 ? std::pair(0., 10) : std::pair(100., isInHurry ? 20 : 30)));
  }
}

TEST_CASE("Whose prizes are on their way enters the next contest also without a connection") {
  std::atomic<std::int64_t> now = monday.UnixMilliseconds();
  CloudFixture cloud([&now] { return now.load(); });
  CloudGame game(cloud.address);
  const auto turn = [&now](int day) {
    now = monday.AddDays(day).UnixMilliseconds();
    Clock::SetUtcNow(monday.AddDays(day));
    VotingService::Instance()->FetchAllVotingSettingsData();
    Game::Frames(0.2f);
  };
  turn(0);
  SaveManager::publicData().currentLevelPlayed = 50;
  CHECK(ContestEntry::TakePart());
  SaveManager::publicData().hasSubmitFreeDecorVoting = true;
  Winner::HandInDesign();
  game.Restart();
  turn(7);
  const int coins = SaveManager::privateData().totalCoins;
  *HttpClient::trouble = [](const HttpRequest&) { return HttpClient::Trouble{.isLost = true}; };
  // The claim is begun but its request is lost, which already suffices to enter the next contest
  // offline, unlike prizes nobody has asked for.
  WVotingResult::ClaimLate();
  Game::Frames(1);
  *BackendManager::IsOnline = false;
  CHECK(ContestEntry::TakePart());
  *BackendManager::IsOnline = true;
  *HttpClient::trouble = nullptr;
  // Time enough for the claim to be sent again and answered.
  Game::Frames(40);
  CHECK(SaveManager::privateData().totalCoins == coins + 100);
}

TEST_CASE("Contests are known though one answer got lost") {
  CloudFixture cloud([] { return monday.UnixMilliseconds(); });
  CloudGame game(cloud.address);
  Clock::SetUtcNow(monday);
  *HttpClient::trouble = [asked = 0](const HttpRequest& request) mutable {
    // The address is tested first, so asked counts requests for settings and no others; the first
    // is lost, the second goes through.
    return HttpClient::Trouble{.isLost =
                                   request.address.find("votingGP/settings") != std::string::npos && ++asked == 1};
  };
  VotingService::Instance()->FetchAllVotingSettingsData();
  Game::Frames(0.5f);
  CHECK(VotingService::Instance()->Visible());
}

TEST_CASE("Who votes without a connection reads that, and not that there are no designs") {
  CloudFixture cloud([] { return monday.UnixMilliseconds(); });
  CloudGame game(cloud.address);
  Clock::SetUtcNow(monday);
  VotingService::Instance()->FetchAllVotingSettingsData();
  Game::Frames(0.5f);
  REQUIRE(VotingService::Instance()->Visible());
  cloud.Stop();
  ContestEntry::Vote();
  const auto* told = World::Find<WInfo>();
  // The window comes some time after the request has failed, so it's looked for again and again.
  REQUIRE(Game::Until([&] { return (told = World::Find<WInfo>()) != nullptr; }));
  CHECK(told->txtMessage->text == "The data couldn't be fetched.");
}

TEST_CASE("A design whose picture can't be had stands there as the empty room, and goes on waiting") {
  CloudFixture cloud([] { return monday.UnixMilliseconds(); });
  CloudGame game(cloud.address);
  Clock::SetUtcNow(monday);
  VotingService::Instance()->PrepareRoom();
  Game::Frames(2);
  const VotingSetting* contest = VotingService::Instance()->Visible();
  REQUIRE(contest);
  const Sprite* room = FreeDecorData::Instance()->decorBGSpriteDict[contest->bgName];
  REQUIRE(room);
  *HttpClient::trouble = [](const HttpRequest& request) {
    return HttpClient::Trouble{.isLost = request.address.find("/images/") != std::string::npos};
  };
  SceneObject* window = Windows().ShowWindow(
      "Decor/WVotingResult", WVotingResultData{contest->votingId, VotingUserData{.playerId = "theo"}, false});
  Game::Frames(3);
  SceneObject* first = window->FindBelow("Top Designs")->FindBelow("Content")->Children().at(1);  // a row's copy
  // The own design and the first of the top ones go the same way: empty room shown, loading sign
  // still on.
  for (const SceneObject* frame : {window->Find("My Design"), first}) {
    CAPTURE(frame->name);
    CHECK(frame->IsActive());
    CHECK(frame->FindBelow("Design")->IsActive());
    CHECK(frame->FindBelow("Design")->Get<Image>()->sprite == room);
    CHECK(frame->FindBelow("Loading")->IsActive());
  }
}

TEST_CASE("Furniture for a contest is what its client wishes for") {
  CloudFixture cloud([] { return monday.UnixMilliseconds(); });
  CloudGame game(cloud.address);
  Clock::SetUtcNow(monday);
  FreeDecorData& catalogue = *FreeDecorData::Instance();
  VotingService::Instance()->FetchAllVotingSettingsData();
  catalogue.InitDownloadId({});
  Game::Frames(0.2f);
  catalogue.DownloadFreeDecorDataAsset(0, {}, {});
  Game::Frames(3);
  const VotingSetting* contest = VotingService::Instance()->Visible();
  REQUIRE(contest);
  const auto countOthers = [&] {
    // A piece counts as wished for if it meets any one requirement.
    const auto isWished = [&](const FreeDecorDataRow& piece) {
      return std::ranges::any_of(contest->requirements, [&](const auto& wish) { return wish.IsMetBy(piece); });
    };
    const auto given = catalogue.AddFreeDecorItem("free_decor_event:60", false);
    CHECK(given.size() == 60);
    return given.size() - std::ranges::count_if(given, isWished);
  };
  // Without a contest entered some of the 60 don't fit, which shows that the catalogue holds
  // others too; that gives the next check its meaning.
  CHECK(countOthers() > 0);
  SaveManager::privateData().currentVotingId = contest->votingId;
  CHECK(countOthers() == 0);
}

namespace {

// A game on that Monday, whose player takes part in the contest.
struct ContestGame {
  ContestGame() {
    Clock::SetUtcNow(monday);
    StartGame();
    // One scene may lead to the next: after the first is read, some frames can start another,
    // which is waited for as well.
    FinishLoading();
    Game::Frames(0.5f);
    FinishLoading();
    VotingService::Instance()->PrepareRoom();
    Game::Frames(2);
    contest = VotingService::Instance()->Visible();
    REQUIRE(contest);
    // Marks 200 dialogues as shown, so that none of them gets in the way.
    player.privateData.dialogueShowed.assign(200, true);
    player.privateData.currentVotingId = contest->votingId;
    player.privateData.isFreeDecorRoom = true;
    player.publicData.currentLevelPlayed = 12;
  }
  // Scenes are read beside the game.
  static void FinishLoading() {
    REQUIRE(Game::Until([] { return !Core::Instance()->isLoadingScene; }));
  }
  void GoTo(int room) {
    // Set before loading, since the scene is loaded for the current room.
    player.publicData.currentRoomFreeDecor = room;
    Core::Instance()->LoadScene(SceneID::DecorScene);
    FinishLoading();
  }

  CloudFixture cloud{[] { return monday.UnixMilliseconds(); }};
  // Declared after the cloud, whose address it needs; the player's data are taken once the game
  // exists.
  CloudGame game{cloud.address};
  PlayerData& player = SaveManager::playerData();
  const VotingSetting* contest = nullptr;
};

}  // namespace

TEST_CASE_FIXTURE(ContestGame, "A contest's room has music of its own, and the own room the home's") {
  for (const auto& [room, music] : {std::pair(1, contest->bgName), std::pair(0, std::string("BGM_Menu"))}) {
    GoTo(room);
    Game::Frames(1);  // one tune goes over into the other
    CHECK(AudioManager::Instance()->CurrentMusicClip()->name == music);
  }
}

TEST_CASE_FIXTURE(ContestGame, "Who votes sees the face with which the designer last was in the contest's room") {
  // The second face has to replace the first, so one visit isn't enough to check.
  for (const std::string face : {"animal11_face", "animal2_face"}) {
    player.publicData.profileFaceName = face;
    GoTo(1);
    Game::Frames(0.3f);
    CHECK(CloudGame::Read("freeDecor/players/$uid/profileFaceName") == face);
  }
}

TEST_CASE_FIXTURE(ContestGame, "Once designs are closed only a furnished room is a home") {
  player.publicData.currentRoomFreeDecor = 1;
  FreeDecorSaveData* piece = FreeDecorData::FindOwned(FreeDecorData::CreateNewDecor({}));
  piece->hasPlaced = true;
  // At the very moment of SubmitEnd designs count as closed, one second earlier they don't. Closed
  // but furnished and empty but open both keep the room; closed and empty loses it. That case
  // comes last, since the test doesn't set the flag again in between.
  outside->now = [end = contest->SubmitEnd()] { return end; };
  GoTo(1);
  CHECK(player.privateData.isFreeDecorRoom);
  piece->hasPlaced = false;
  outside->now = [end = contest->SubmitEnd()] { return end.AddSeconds(-1); };
  GoTo(1);
  CHECK(player.privateData.isFreeDecorRoom);
  outside->now = [end = contest->SubmitEnd()] { return end; };
  GoTo(1);
  CHECK_FALSE(player.privateData.isFreeDecorRoom);
}

TEST_CASE_FIXTURE(ContestGame, "Whose design comes a second too late reads that, and nothing of the connection") {
  FreeDecorData& catalogue = *FreeDecorData::Instance();
  catalogue.InitDownloadId({});
  Game::Frames(1);
  catalogue.DownloadFreeDecorDataAsset(0, {}, {});
  REQUIRE(Game::Until([&] { return catalogue.IsRoomThere(0); }));
  player.publicData.currentRoomFreeDecor = 1;
  // Places pieces that meet the wishes, so the design isn't held back for lacking something.
  for (const VotingRequirement& wish : contest->requirements)
    for (const auto& [id, row] : catalogue.allData)
      if (wish.IsMetBy(row)) FreeDecorData::FindOwned(FreeDecorData::CreateNewDecor(row))->hasPlaced = true;
  // The room is entered while designs are still taken; the clock moves on afterwards, as for a
  // player who is already inside.
  GoTo(1);
  // No photo comes about here, so the cloud gets none in time.
  outside->now = [end = contest->SubmitEnd()] { return end; };
  DecorSceneController::Find()->freeDecorSceneController->SubmitVisitFreeDecor();
  const auto tells = [](const char* key) {
    const auto* window = World::Find<WInfo>();
    if (!window) return false;
    const auto texts = window->object->GetAllBelow<Text>();
    // The texts are compared with the translation of the key, so the check doesn't depend on the
    // wording.
    return std::ranges::any_of(texts, [&](const Text* text) { return text->text == outside->translate(key, ""); });
  };
  CHECK(Game::Until([&] { return tells("submission_too_late"); }));
}
