/*
 * Puts the game's cloud client through starts, lost connections, and bad or slow answers, against
 * a cloud that CloudFixture provides. A case mostly makes the cloud first, then a CloudGame at its
 * address, and lets time pass with Game::Frames, because the cloud's answers arrive during frames
 * and not inside the call that asks. The hook HttpClient::trouble sees requests as they are sent
 * and can delay them or answer in the cloud's place. Callbacks note what they hear in static
 * RunState variables, which a lambda can reach without capturing them.
 */
#include <algorithm>

#include "CloudGame.h"
#include "LogLines.h"
#include "backend/auth/BackendAuthManager.h"
#include "backend/cloud/BackendDbManager.h"
#include "backend/cloud/BackendManager.h"
#include "backend/cloud/HeldWrites.h"
#include "backend/config/ConnectionManager.h"
#include "backend/config/GameConfig.h"
#include "backend/config/RemoteConfigManager.h"
#include "backend/config/RemoteSettingsController.h"
#include "backend/http/HttpClient.h"
#include "backend/http/WebRequestManager.h"
#include "engine/Button.h"
#include "engine/Clock.h"
#include "engine/Json.h"
#include "engine/Setup.h"
#include "engine/Tween.h"
#include "foundation/SaveManager.h"
#include "freedecor/contest/VotingService.h"
#include "pilot/Pilot.h"
#include "shell/Core.h"
#include "shell/TimeManager.h"
#include "shell/windows/WUpdateApp.h"
#include "shell/windows/WindowController.h"
#include "shell/windows/WindowManager.h"
#include "social/teams/TeamManager.h"
#include "vaza/dialogues/DialogueData.h"
#include "vaza/dialogues/DialogueEventData.h"

TEST_CASE("A new player gets an account, the server's time, and a record in the cloud") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  REQUIRE(BackendManager::IsAuthLoggedIn());
  CHECK(*BackendManager::IsOnline);
  CHECK(ServerClock().IsServerTimeAvailable());
  CHECK(!BackendManager::TryGetBackendUserId().empty());
  CHECK(Json::Write(SaveManager::playerData().pendingDataToSave) == "{}");
  CHECK(Json::Write(SaveManager::playerData().pendingRawDataToSave) == "{}");
  CHECK(CloudGame::Remote() == CloudGame::Local());
}

TEST_CASE("A game that nobody plays asks the cloud for nothing, on the title and at home") {
  const DateTime noon(2026, 3, 2, 12);  // at midnight home begins anew
  // The cloud's clock is a function that stays at noon, and the game's clock is set to the same
  // moment below, so the two agree and the long waits stay far from midnight.
  CloudFixture cloud([noon] { return noon.UnixMilliseconds(); });
  const Folder folder;
  Pilot pilot(folder.path, folder.path);
  Setup::Set("cloud.address", cloud.address);
  Clock::SetUtcNow(noon);
  static RunState<std::string> asked;
  *HttpClient::trouble = [](const HttpRequest& request) {
    *asked += request.method + " " + request.address + " " + request.body + "\n";
    return HttpClient::Trouble();
  };
  pilot.PlayGame();
  pilot.See("Tap");
  // Shows that the hook does note requests. Without this the checks for silence below would also
  // pass if it were never called.
  CHECK(!asked->empty());
  const auto rest = [&pilot] {
    // What the last screen has started gets some time to end before the notes are cleared; the
    // long wait after that must add none. Comparing with an empty text, unlike a call of empty(),
    // shows the unwanted requests when the check fails.
    pilot.Wait(5);
    asked->clear();
    pilot.Wait(120);
    CHECK(*asked == "");
  };
  rest();
  pilot.Tap("Background");
  pilot.See("Play");
  rest();
}

TEST_CASE("What the cloud can't do yet is refused, and who asked hears of it once") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  static RunState<std::vector<int>> answers;
  const OnResponse<> untyped{[](std::optional<WebRequestError> error, std::optional<WebRequestResponse<>> response) {
    // Notes the code when an error came without a response, and 0 for anything else, so a success
    // or a mixed answer can't pass for a refusal.
    answers->push_back(error && !response ? error->errorCode : 0);
  }};
  const OnResponse<JsonText> typed{
      [](std::optional<WebRequestError> error, std::optional<WebRequestResponse<JsonText>> response) {
        answers->push_back(error && !response ? error->errorCode : 0);
      }};
  WebRequestManager::CallFunction("NoSuchFunction", {{"teamId", "t"}}, untyped);
  WebRequestManager::CallFunction("NoSuchFunction", std::string(), typed);
  // No callback may run inside the call itself. After some frames there are exactly two answers
  // for two calls, so a callback that ran twice would show as a third entry.
  CHECK(answers->empty());
  Game::Frames(0.1f);
  CHECK(*answers == std::vector<int>{404, 404});
}

TEST_CASE("Reports go to their own server; what it didn't take waits") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  const std::vector<PaymentCustomData>& waiting = SaveManager::playerData().pendingPaymentCustomDatas;
  Setup::Set("cloud.customServerUrl", "nowhere/");
  WebRequestManager::PaymentCustom({});
  Game::Frames(0.1f);
  CHECK(waiting.size() == 1);
  Setup::Set("cloud.customServerUrl", "functions/");
  WebRequestManager::FreeCurrencyCustom({});
  Game::Frames(0.1f);
  CHECK(waiting.size() == 1);
  WebRequestManager::UpdatePendingCustomData();
  // Added while the waiting reports are on their way. When the answer comes, just the sent ones
  // may leave the list; clearing it whole would lose this one.
  SaveManager::playerData().pendingPaymentCustomDatas.push_back({.user_id = "came meanwhile"});
  Game::Frames(0.1f);
  REQUIRE(waiting.size() == 1);
  CHECK(waiting.front().user_id == "came meanwhile");
  WebRequestManager::PaymentCustom({});
  Game::Frames(0.1f);
  CHECK(waiting.empty());
}

TEST_CASE("What the game's makers change reaches it, and one that is too old can't be played") {
  CloudFixture cloud;
  cloud.seeds = cloud.folder.path + "/seeds.json";
  // 4294967297 is 2 to the power of 32, plus 1. It doesn't fit in 32 bits, and the int read from
  // it further down is 1, its lower 32 bits.
  Files::Write(cloud.seeds, R"({"remoteConfiguration":
    {"min_version":"9.0","current_version":"9.1","daily_bonus_variant":4294967297,"connect_facebook_gift_variant":1}})");
  cloud.Restart();
  CloudGame game(cloud.address);
  const auto isForced = [] {
    // Opens the window anew for each question. Forced means that neither the close button nor the
    // back key gets the player out.
    auto* window = Windows().ShowWindow("AllScene/WUpdateApp")->Get<WUpdateApp>();
    return !window->closeButton->object->IsActive() && !window->object->Get<WindowController>()->closableByPressingBack;
  };
  const auto values = [] { return BackendManager::Instance()->rcManager.get(); };
  CHECK(values()->GetIntValue(RemoteConfigManager::RC_DAILY_BONUS_VARIANT) == 0);
  CHECK_FALSE(isForced());
  values()->FetchData({});
  Game::Frames(0.1f);
  CHECK(values()->GetIntValue(RemoteConfigManager::RC_DAILY_BONUS_VARIANT) == 1);
  CHECK(values()->GetIntValue(RemoteConfigManager::RC_TAVISSA) == 0);
  CHECK(WUpdateApp::IsNewer(values()->GetStringValue(RemoteConfigManager::RC_CURRENT_VERSION)));
  CHECK(isForced());

  // With the cloud gone, the restarted game can know the minimum version just from what it has
  // stored, so the block outlasts a start without a connection.
  cloud.Stop();
  game.Restart();
  CHECK(isForced());
  // None of these may count as newer. Though 9.1 did above, "9." and "9.0.0.0.0" don't, so a text
  // of the wrong form isn't judged by its first number.
  for (const char* version : {"", "1", "soon", "9.", "1.0", "1.0.0", "9.0.0.0.0"})
    CHECK_MESSAGE(!WUpdateApp::IsNewer(version), version);
}

TEST_CASE("An answer of the wrong kind is a failed one, wherever it comes") {
  CloudFixture cloud;
  // The case runs anew from its top for each SUBCASE, so each kind of answer meets a fresh cloud
  // and game.
  const char* answer = nullptr;
  SUBCASE("a number") { answer = "5"; }
  SUBCASE("nothing") { answer = "null"; }
  SUBCASE("a list") { answer = "[1,{}]"; }
  SUBCASE("an object with other members") {
    answer = R"({"stream":5,"time":"now","listener":[],"value":1,"id":{},"token":7,"message":[],"data":"","error":1})";
  }
  SUBCASE("the page of a hotel") { answer = "<html>Welcome!</html>"; }
  SUBCASE("an empty page") { answer = ""; }
  CAPTURE(answer);
  CloudGame game(cloud.address);
  const std::string kept = BackendManager::Instance()->rcManager->GetStringValue("min_version");
  const auto answerAll = [answer](bool alsoStream) {
    *HttpClient::trouble = [answer, alsoStream](const HttpRequest& request) {
      // Unless alsoStream is set, the connection for events is left alone and just the other
      // requests go wrong. A Trouble without an answer leaves the request to the cloud.
      const bool isMeant = alsoStream || !request.address.ends_with("/events");
      return HttpClient::Trouble{.answer = isMeant ? std::optional<std::string>(answer) : std::nullopt};
    };
  };
  static RunState<std::string> heard;
  BackendManager::Instance()->DB->ListenToChildren(
      "users/" + BackendManager::User()->UserId + "/public/a",
      {[](BackendDbManager::Change, std::string key, Snapshot) { *heard += key; }});
  answerAll(false);
  SaveManager::privateData().totalGems = 7;
  // Saving gives the client a write to hold. A bad answer must not count as its success, so
  // HeldWrites still has it further down.
  SaveManager::SaveGame();
  BackendManager::FetchFriends({[](auto, Failure failure) { *heard += failure ? "" : "friends "; }});
  BackendManager::GetCountry({[](Failure failure, std::string) { *heard += failure ? "" : "country "; }});
  BackendManager::Instance()->rcManager->FetchData({[](bool isNew) { *heard += isNew ? "config " : ""; }});
  BackendManager::GenerateInvitationURI({[](std::string) {}});
  Game::Frames(0.1f);
  // The answer that is an object skips these checks. For the empty page the first character is the
  // terminating zero, so that one is checked too.
  if (*answer != '{') {
    CHECK(*heard == (answer == std::string("null") ? "friends " : ""));  // the player has none
    CHECK_FALSE(HeldWrites::IsEmpty());
  }

  // Nor does such an answer open a connection, and the next try is a good one.
  cloud.Restart();
  // Now the event stream gets the bad answer as well. The restart above has cut the connection, so
  // the client has to open a new one and must not take this for it.
  answerAll(true);
  Game::Frames(5);
  CHECK_FALSE(*BackendManager::IsOnline);
  *HttpClient::trouble = nullptr;
  Game::Frames(40);
  CHECK(*BackendManager::IsOnline);
  CHECK(HeldWrites::IsEmpty());
  CHECK(CloudGame::Remote() == CloudGame::Local());
  game.Restart();
  CHECK(BackendManager::Instance()->rcManager->GetStringValue("min_version") == kept);
}

TEST_CASE("A connection that is taken but says nothing is tried anew") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  cloud.Restart();
  *HttpClient::trouble = [](const HttpRequest&) { return HttpClient::Trouble{.delay = 1000}; };
  // The try made in these 5 seconds gets a delay of 1000 and keeps it after the hook is removed.
  // The client is still offline after 10 seconds and online after 15, so in between it has dropped
  // the stuck try for a new one.
  Game::Frames(5);
  *HttpClient::trouble = nullptr;
  Game::Frames(5);
  CHECK_FALSE(*BackendManager::IsOnline);
  Game::Frames(5);
  CHECK(*BackendManager::IsOnline);
}

TEST_CASE("A distant cloud is asked for all at once, and what waits for its turn is no late answer") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  Game::Frames(1);
  *HttpClient::trouble = [](const HttpRequest&) { return HttpClient::Trouble{.delay = 1}; };
  static RunState<int> read, written;
  BackendDbManager& database = *BackendManager::Instance()->DB;
  // Twelve reads with a delay of 1 second each are done within 1.5 seconds, which works only if
  // they are under way together; one after another they would take 12.
  for (int i = 0; i < 12; ++i)
    database.FetchDirectly("config/" + std::to_string(i), {&database, [](Snapshot, Failure) { ++*read; }});
  // Twelve writes to one path may go one after another, 12 times 1 second, as 13.5 seconds are
  // allowed. The last then waits about 11 seconds for its turn, and that must not count as a
  // timeout.
  for (int i = 0; i < 12; ++i)
    database.Set("users/" + BackendManager::User()->UserId + "/private/ad", std::to_string(i),
                 {&database, [](Failure failure) { *written += !failure; }});
  Game::Frames(1.5f);
  CHECK(*read == 12);
  Game::Frames(12);
  CHECK(*written == 12);
}

TEST_CASE("The session's switches are asked for once, however often they are needed before they have come") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  GameConfig& config = *Core::Instance()->gameConfig;
  config.remoteSessionConfig.reset();
  // The hook below holds this local by reference, so it has to be removed before the case ends.
  int asked = 0;
  *HttpClient::trouble = [&asked](const HttpRequest&) {
    ++asked;
    return HttpClient::Trouble{.delay = 0.3f};
  };
  for (int i = 0; i < 5; ++i) config.GetSessionConfig();
  // No frame has passed yet, so the request is sent within the first call, and the other four find
  // it under way.
  CHECK(asked == 1);
  Game::Frames(0.5f);
  CHECK(config.remoteSessionConfig);
  *HttpClient::trouble = nullptr;
}

TEST_CASE("The log says once why a cloud is refused") {
  CloudFixture cloud;
  const LogLines log(Log::Level::Warning);
  const CloudGame game("https" + cloud.address.substr(4));  // it has no certificate
  // Long enough for the client to try more than once, so a line for each try would make the count
  // larger than 1.
  Game::Frames(20);
  CHECK(std::ranges::count_if(log.lines, [](const std::string& line) {
          return line.starts_with("[HttpClient] https://") && line.find("SSL") != line.npos;
        }) == 1);
}

TEST_CASE("Lists of mails and friends that can't be read are no empty lists") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  static RunState<std::string> heard;
  const auto fetchAll = [] {
    heard->clear();
    BackendManager::FetchFriends({[](auto friends, Failure failure) {
      *heard += std::to_string(friends.size()) + (failure ? " failed, " : " friends, ");
    }});
    BackendManager::FetchUserMailData({[](auto mails, Failure failure) {
      *heard += std::to_string(mails.size()) + (failure ? " failed" : " mails");
    }});
    Game::Frames(0.05f);
    return *heard;
  };
  BackendDbManager& database = *BackendManager::Instance()->DB;
  const std::string box = "users/" + BackendManager::User()->UserId + "/social";
  database.Set(box, R"({"e":{"theo":{"a":"Theo"}},"g":{"m":{"f":"Hello"}}})", {});
  CHECK(fetchAll() == "1 friends, 1 mails");
  database.Set(box, R"({"e":{"theo":[1],"ada":{"a":"Ada"}},"g":{"n":{"f":"Hello"}}})", {});
  CHECK(fetchAll() == "1 friends, 1 mails");
  // Here a text stands where each list should be, which is a failure with 0 entries. The null
  // below means that nothing is stored and gives empty lists without failure. A single bad record,
  // as theo's above, is just left out.
  database.Set(box, R"({"e":"none","g":"none"})", {});
  CHECK(fetchAll() == "0 failed, 0 failed");
  database.Set(box, "null", {});
  CHECK(fetchAll() == "0 friends, 0 mails");
}

TEST_CASE("Of a list in which one record can't be read the others are shown") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  *HttpClient::trouble = [](const HttpRequest& request) {
    const bool isList = request.address.find("/members/") != std::string::npos ||
                        request.address.find("/submissions.") != std::string::npos;
    const char* answer = R"({"ann":{"joinedSince":1,"starRate":-4},"bob":7})";
    return HttpClient::Trouble{.answer = isList ? std::optional<std::string>(answer) : std::nullopt};
  };
  static RunState<std::string> shown;
  OurTeam().FetchSearchMembers("T", {Core::Instance(), [](std::string, std::vector<TeamMember> members) {
                                       for (const TeamMember& member : members) *shown += member.id + " of the team ";
                                     }});
  Game::Frames(0.1f);
  VotingService::Instance()->FetchVotingUserDataTopDesigns("beach", 10,
                                                           {Core::Instance(), [](std::vector<VotingUserData> designs) {
                                                              for (const VotingUserData& design : designs)
                                                                *shown += design.playerId + "'s room";
                                                            }});
  Game::Frames(0.2f);
  CHECK(*shown == "ann of the team ann's room");
}

TEST_CASE("The daily copies of the record take turns, and hold all letters") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  PlayerData& player = SaveManager::playerData();
  player.publicData.playerName = "Mira \u00fc";
  const auto back = [&player] {
    BackendManager::BackupToStorage();
    Game::Frames(0.05f);
    return player.privateData.backupIndexToSave;
  };
  // Each backup writes the file of the current index and then moves it on, so seven of them go
  // from 0 through 6 and back to 0. The last one written is 6.json, which is read below.
  for (const int next : {1, 2, 3, 4, 5, 6, 0}) CHECK(back() == next);
  static RunState<std::string> copy;
  BackendManager::Instance()->Auth->Client()->WithToken({[](std::string token, Failure) {
    const std::string file = "playerdata/" + BackendManager::User()->UserId + "/backup/6.json";
    HttpClient::Instance()->Send({.address = BackendManager::Endpoint("GS_ADDRESS") + file, .token = token},
                                 {[](const HttpAnswer& answer) { *copy = answer.body; }});
  }});
  Game::Frames(0.05f);
  CHECK(copy->find("\"Mira \u00fc\"") != std::string::npos);
  cloud.Stop();
  // A copy that fails doesn't move the index, so the same turn comes again next time.
  CHECK(back() == 0);
}

TEST_CASE("Who waits for the client's start hears of it before it counts as started") {
  CloudFixture cloud;
  Game game;
  Setup::Set("cloud.address", cloud.address);
  static RunState<std::string> heard;
  const auto note = [](const char* who) {
    *heard += std::string(who) + (*BackendManager::IsInitialized ? "+ " : "- ");
  };
  BackendManager::FetchDataFromRoot("config/session_config",
                                    {[](Snapshot, Failure failure) { *heard += failure.messages.front() + " "; }});
  BackendManager* manager = BackendManager::Instance();
  BackendManager::BackendInitialized->Add(manager, [note](int) { note("event"); });
  manager->Init({manager, [note](int) { note("completion"); }});
  Game::Frames(0.05f);
  note("later");
  // The minus signs show that IsInitialized is still false while the completion and then the event
  // are told, and the plus that it is true once the frames are over.
  CHECK(*heard == "Cloud not initialized completion- event- later+ ");
}

TEST_CASE("Listeners hear of each change, and of the connection") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  static RunState<std::string> heard;
  BackendDbManager& database = *BackendManager::Instance()->DB;
  const std::string path = "users/" + BackendManager::User()->UserId + "/private/test";
  database.ListenToChildren(path, {[](BackendDbManager::Change change, std::string key, Snapshot value) {
                              *heard += std::to_string(static_cast<int>(change)) + key + "=" + value.json + " ";
                            }});
  // Set replaces the whole record. When {"b":3} follows {"a":1,"b":2}, the listener hears that a
  // is gone, as change 2 with its last value 1, and that b is now 3, as change 1. Change 0 is a
  // new child.
  for (const char* json : {R"({"a":1,"b":2})", R"({"b":3})"}) {
    database.Set(path, json, {});
    Game::Frames(0.05f);
  }
  CHECK(*heard == "0a=1 0b=2 2a=1 1b=3 ");
  cloud.Restart();
  Game::Frames(3);
  CHECK(*BackendManager::IsOnline);
  database.Set(path + "/c", "4", {});
  Game::Frames(0.05f);
  CHECK(heard->ends_with("0c=4 "));
  // Its end is told a little later, whatever scene is shown by then.
  Connections().BackendConnectionChanged.Add(&Connections(), [](bool isThere) { *heard = isThere ? "there" : "gone"; });
  cloud.Stop();
  Game::Frames(1);
  // Ends the global tweens without exception while the news of the lost connection is still due;
  // if it hung on one of them it would never come.
  Tweens::KillAllBut(*Core::globalTweens, {});
  Game::Frames(2);
  CHECK(*heard == "gone");
}

TEST_CASE_FIXTURE(Game, "A wait can be called off, also by its own action, and counts the game's time") {
  static RunState<std::string> heard;
  static RunState<std::string> own;
  BackendManager* manager = BackendManager::Instance();
  const auto wait = [manager](float seconds, const char* what) {
    return manager->SetTimeout(seconds, {manager, [manager, what] {
                                           *heard += what;
                                           // For the last wait this is its own id, so a timeout is
                                           // removed while its action runs.
                                           manager->RemoveTimeout(*own);
                                         }});
  };
  const std::string calledOff = wait(1, "never ");
  wait(0, "soon ");
  CHECK(heard->empty());
  manager->RemoveTimeout(calledOff);
  Frames(0.1f);
  *own = wait(1, "own ");
  Clock::SetSpeed(0.5f);
  // At half speed 1.5 seconds are 0.75 of the game's, too few for a wait of 1. One more second
  // makes 1.25, and the action runs. By then the wait that was called off would have been due as
  // well.
  Frames(1.5f);
  CHECK(*heard == "soon ");
  Frames(1);
  CHECK(*heard == "soon own ");
}

TEST_CASE("Without a cloud every question fails at once") {
  CloudGame game("http://127.0.0.1:1");
  static RunState<std::string> answers;
  BackendManager::Instance()->CheckInternetConnection(
      {[] { *answers += *BackendManager::IsOnline ? "online" : "offline"; }});
  BackendManager::FetchDataFromRoot("config/session_config", {[](Snapshot, Failure failure) {
                                      if (failure) *answers += " no answer";
                                    }});
  Game::Frames(0.05f);
  CHECK(*answers == "offline no answer");
}
