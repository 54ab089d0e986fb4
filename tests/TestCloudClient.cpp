#include "CloudGame.h"
#include "backend/auth/BackendAuthManager.h"
#include "backend/cloud/BackendDbManager.h"
#include "backend/cloud/BackendManager.h"
#include "backend/cloud/HeldWrites.h"
#include "backend/config/RemoteConfigManager.h"
#include "backend/config/RemoteSettingsController.h"
#include "backend/config/WUpdateApp.h"
#include "backend/http/HttpClient.h"
#include "backend/http/WebRequestManager.h"
#include "engine/Button.h"
#include "engine/Clock.h"
#include "engine/Json.h"
#include "engine/Preferences.h"
#include "engine/Setup.h"
#include "foundation/SaveManager.h"
#include "pilot/Pilot.h"
#include "shell/Core.h"
#include "shell/TimeManager.h"
#include "shell/windows/WindowController.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueData.h"
#include "vaza/dialogues/DialogueEventData.h"
#include "vaza/dialogues/DialogueManager.h"

TEST_CASE("A new player gets an account, the server's time, and a record in the cloud") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  REQUIRE(BackendManager::IsAuthLoggedIn());
  CHECK(*BackendManager::IsOnline);
  CHECK(Core::Instance()->timeManager->IsServerTimeAvailable());
  CHECK(!BackendManager::TryGetBackendUserId().empty());
  CHECK(Json::Write(SaveManager::playerData().pendingDataToSave) == "{}");
  CHECK(Json::Write(SaveManager::playerData().pendingRawDataToSave) == "{}");
  CHECK(CloudGame::Remote() == CloudGame::Local());
}

TEST_CASE("A game that nobody plays asks the cloud for nothing, on the title and at home") {
  CloudFixture cloud;
  const Folder folder;
  Pilot pilot(folder.path, folder.path);
  Setup::Set("cloud.address", cloud.address);
  static RunState<std::string> asked;
  *HttpClient::trouble = [](const HttpRequest& request) {
    *asked += request.method + " " + request.address + " " + request.body + "\n";
    return HttpClient::Trouble();
  };
  pilot.PlayGame();
  pilot.See("Tap");
  CHECK(!asked->empty());
  const auto rest = [&pilot] {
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

TEST_CASE("What changes offline, before the start or before a kill reaches the cloud later") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  SaveManager::playerData().publicData.currentLevelPlayed = 5;  // else a start resets the coins
  BackendManager::UpdatePlayerData({&SaveManager::playerData().publicData.currentLevelPlayed});
  PrivateData& data = SaveManager::playerData().privateData;
  const auto set = [](auto& member, int value) {
    member = value;
    BackendManager::UpdatePlayerData({&member});
  };

  cloud.Stop();
  set(data.totalCoins, 1);
  Game::Frames(0.1f);
  CHECK(!HeldWrites::IsEmpty());
  set(data.totalGems, 2);
  cloud.Restart();
  Game::Frames(5);
  CHECK(HeldWrites::IsEmpty());
  CHECK(CloudGame::Remote() == CloudGame::Local());

  // The answer never comes: the game is started again first.
  set(data.totalCoins, 3);
  BackendManager::UpdatePlayerDataRaw({&data.currentAmulet});
  game.Restart();
  CHECK(SaveManager::playerData().privateData.totalCoins == 3);
  CHECK(CloudGame::Remote()["private"]["e"] == 3);
  CHECK(HeldWrites::IsEmpty());
}

TEST_CASE("Nothing is lost on a connection that drops, delays and repeats") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  PrivateData& data = SaveManager::playerData().privateData;
  int count = 0;
  *HttpClient::trouble = [&count](const HttpRequest&) {
    ++count;
    return HttpClient::Trouble{
        .delay = count % 3 == 0 ? 0.3f : 0, .isLost = count % 5 == 0, .answerIsLost = count % 7 == 0};
  };
  for (int i = 0; i < 60; ++i) {
    data.totalCoins = data.totalGems = i;
    data.currentAmulet[i % 4] = i;
    if (i % 2)
      BackendManager::UpdatePlayerData({&data.totalCoins, &data.totalGems});
    else
      BackendManager::UpdatePlayerDataRaw({&data.totalCoins, &data.totalGems});
    BackendManager::UpdatePlayerDataRaw({&data.currentAmulet});
    if (i % 20 == 0) BackendManager::UpdatePlayerDataRaw({&data});
    Game::Frames(0.05f);
  }
  *HttpClient::trouble = nullptr;
  BackendManager::UpdatePendingPlayerData();
  Game::Frames(1);
  CHECK(HeldWrites::IsEmpty());
  CHECK(CloudGame::Remote() == CloudGame::Local());
}

static DialogueManager& BeginDialogue() {
  DialogueData::Instance().Rows = {{.Mode = "Dialog", .Text = "Tea?"}};
  DialogueEventData::Instance().Rows = {{0, "Test", {}, 1, 1}};
  SaveManager::playerData().privateData.dialogueShowed.assign(1, false);
  DialogueManager& dialogues = *Core::Instance()->dialogueManager;
  REQUIRE(dialogues.CheckForAvailableTutorial(false));
  return dialogues;
}

TEST_CASE("What changes during a dialogue reaches the cloud once it has ended") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  PrivateData& data = SaveManager::playerData().privateData;
  DialogueManager& dialogues = BeginDialogue();
  data.totalGems = 7;
  BackendManager::UpdatePlayerData({&data.totalGems});
  data.totalCoins = 8;
  BackendManager::UpdatePlayerData({&data.totalCoins}, {}, true);
  Game::Frames(0.1f);
  CHECK(CloudGame::Read("users/$uid/private/e") == 8);
  CHECK(CloudGame::Read("users/$uid/private/f") != 7);
  dialogues.EndDialogue();
  Game::Frames(1);
  CHECK(HeldWrites::IsEmpty());
  CHECK(CloudGame::Remote() == CloudGame::Local());
}

TEST_CASE("A write that waited for the connection doesn't undo what has changed since") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  int& gems = SaveManager::playerData().privateData.totalGems;
  *HttpClient::trouble = [](const HttpRequest& request) {
    return HttpClient::Trouble{.delay = request.address.ends_with("/events") ? 3.f : 0};
  };
  cloud.Restart();
  Game::Frames(2);
  CHECK_FALSE(*BackendManager::IsOnline);
  gems = 7;
  BackendManager::UpdatePlayerDataRaw({&gems});
  BeginDialogue();
  gems = 9;
  BackendManager::UpdatePlayerDataRaw({&gems});
  Game::Frames(5);
  CHECK(*BackendManager::IsOnline);
  CHECK(HeldWrites::IsEmpty());
  CHECK(CloudGame::Read("users/$uid/private/f") == 9);
}

TEST_CASE("A write that failed is sent again while the connection stands") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  static RunState<int> lost;
  *HttpClient::trouble = [](const HttpRequest& request) {
    return HttpClient::Trouble{.isLost = request.method == "PATCH" && (*lost)++ < 2};
  };
  SaveManager::playerData().privateData.totalGems = 7;
  BackendManager::UpdatePlayerData({&SaveManager::playerData().privateData.totalGems});
  Game::Frames(0.1f);
  CHECK(!HeldWrites::IsEmpty());
  Game::Frames(30);
  CHECK(*BackendManager::IsOnline);
  CHECK(HeldWrites::IsEmpty());
  CHECK(CloudGame::Remote() == CloudGame::Local());
}

TEST_CASE("The cloud never has a change without those before it") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  static RunState<int> lost;
  *HttpClient::trouble = [](const HttpRequest& request) {
    return HttpClient::Trouble{.isLost = request.method == "PATCH" && (*lost)++ == 0};
  };
  PrivateData& player = SaveManager::playerData().privateData;
  player.totalGems = 7;
  BackendManager::UpdatePlayerData({&player.totalGems});
  Game::Frames(0.1f);
  player.totalCoins = 8;
  BackendManager::UpdatePlayerData({&player.totalCoins});
  Game::Frames(0.1f);
  CHECK(CloudGame::Read("users/$uid/private/e") == 8);
  CHECK(CloudGame::Read("users/$uid/private/f") == 7);
}

TEST_CASE("A token that ended too early is renewed, and the write reaches the cloud") {
  static RunState<std::int64_t> ahead;
  CloudFixture cloud([] { return Clock::UtcNow().UnixMilliseconds() + *ahead; });
  CloudGame game(cloud.address);
  *ahead = std::int64_t(7) * 24 * 3600 * 1000;  // the device slept for a week
  SaveManager::playerData().privateData.totalGems = 7;
  BackendManager::UpdatePlayerData({&SaveManager::playerData().privateData.totalGems});
  Game::Frames(5);
  CHECK(HeldWrites::IsEmpty());
  CHECK(CloudGame::Remote() == CloudGame::Local());
}

TEST_CASE("A token that comes after its player has signed out changes nothing for the next one") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  for (const std::string late : {"renew", "link"}) {
    CAPTURE(late);
    BackendAuthManager& accounts = *BackendManager::Instance()->Auth;
    *HttpClient::trouble = [late](const HttpRequest& request) {
      return HttpClient::Trouble{.delay = request.address.ends_with(late) ? 0.5f : 0};
    };
    accounts.Client()->DropToken();
    accounts.Client()->Link({"google", late}, {});
    Game::Frames(0.1f);
    accounts.SignOut();
    accounts.SignInAnonymously({});
    Game::Frames(0.2f);
    const std::string guest = BackendManager::User()->UserId;
    Game::Frames(1);
    *HttpClient::trouble = nullptr;
    CHECK(accounts.Client()->CurrentUser()->UserId == guest);
    game.Restart();
    CHECK(BackendManager::User()->UserId == guest);
  }
}

TEST_CASE("When the cloud has lost all it had, the player's record goes into a new account") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  const std::string id = BackendManager::User()->UserId;
  cloud.Stop();
  for (const char* end : {"", "-wal", "-shm"}) Files::Delete(cloud.folder.path + "/cloud.db" + end);
  cloud.Start();
  Game::Frames(5);
  SaveManager::playerData().privateData.totalGems = 7;
  BackendManager::UpdatePlayerData({&SaveManager::playerData().privateData.totalGems});
  Game::Frames(5);
  REQUIRE(BackendManager::IsAuthLoggedIn());
  CHECK(BackendManager::User()->UserId != id);
  CHECK(SaveManager::playerData().privateData.totalGems == 7);
  CHECK(HeldWrites::IsEmpty());
  CHECK(CloudGame::Remote() == CloudGame::Local());
}

TEST_CASE("A damaged file of the game's own cloud costs the player nothing") {
  for (const bool isInOnePlace : {false, true}) {
    CAPTURE(isInOnePlace);
    CloudGame game("own");
    SaveManager::playerData().publicData.currentLevelPlayed = 5;  // else a start resets the coins
    SaveManager::playerData().privateData.totalCoins = 7;
    BackendManager::UpdatePlayerDataRaw(
        {&SaveManager::playerData().publicData, &SaveManager::playerData().privateData.totalCoins});
    Game::Frames(0.1f);
    Engine::Stop();
    const std::string file = game.folder.path + "/cloud.db";
    for (const char* end : {"-wal", "-shm"}) Files::Delete(file + end);
    std::string content(10'000, 'x');
    if (isInOnePlace) content = Files::Read(file)->replace(20'000, content.size(), content);
    REQUIRE(Files::Write(file, content));
    Engine::Start({.dataFolder = game.folder.path});
    game.Begin();
    Game::Frames(5);
    REQUIRE(BackendManager::IsAuthLoggedIn());
    CHECK(SaveManager::playerData().privateData.totalCoins == 7);
    CHECK(CloudGame::Remote() == CloudGame::Local());
    CHECK(Files::Exists(file + ".damaged"));
  }
}

TEST_CASE("Whichever file is lost, the record of the account and that of the game stay") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  const auto restartWithout = [&game](const char* lost) {
    Game::Frames(0.1f);
    Engine::Stop();
    std::vector<std::filesystem::path> files;
    for (const auto& entry : std::filesystem::directory_iterator(game.folder.path))
      if (entry.path().filename().string().starts_with(lost)) files.push_back(entry.path());
    REQUIRE(!files.empty());
    for (const auto& file : files) std::filesystem::remove(file);
    Engine::Start({.dataFolder = game.folder.path});
    game.Begin();
  };
  SaveManager::playerData().publicData.playerName = "Mira";
  BackendManager::UpdatePlayerData({&SaveManager::playerData().publicData.playerName});
  const std::string id = BackendManager::User()->UserId;

  restartWithout("playerData");
  CHECK(BackendManager::User()->UserId == id);
  CHECK(SaveManager::playerData().publicData.playerName != "Mira");
  CHECK(CloudGame::Read("users/$uid/public/a") == "Mira");

  restartWithout("cloud.session");
  CHECK(BackendManager::User()->UserId != id);
  CHECK(CloudGame::Remote() == CloudGame::Local());
}

TEST_CASE("Held writes never overlap") {
  struct Write {
    const char* path;
    const char* json;
    bool isRaw;
  };
  struct Case {
    const char* what;
    std::vector<Write> writes;
    const char* held;
  };
  const std::vector<Case> cases = {
      {"a newer value counts, in any spelling",
       {{"users/a/b", "1", false}, {"users/a//b/", "2", true}},
       "users/a//b/=2"},
      {"a parent drops its children", {{"users/a/b/c", "1", false}, {"users/a/b", "{}", true}}, "users/a/b={}"},
      {"a child goes into its parent",
       {{"users/a/", R"({"b":[1,2]})", true}, {"users/a/b/1", "3", false}},
       R"(users/a/={"b":[1,3]})"},
      {"what is removed goes out of its parent",
       {{"users/a", R"({"b":1,"c":2})", false}, {"users/a/b", "null", false}},
       R"(users/a={"c":2})"},
      {"a list that gets a child far behind its end keeps the others",
       {{"users/a", R"([1,2])", true}, {"users/a/5", "3", false}},
       R"(users/a={"0":1,"1":2,"5":3})"},
      {"names only begin alike", {{"users/a/b", "1", false}, {"users/a/bc", "2", false}}, "users/a/b=1 users/a/bc=2"},
  };
  Game game;
  SaveManager::playerData();
  for (const Case& each : cases) {
    CAPTURE(each.what);
    HeldWrites::Clear();
    for (const Write& write : each.writes) HeldWrites::Hold({{write.path, write.json}}, write.isRaw);
    std::string held;
    for (const auto& [path, json] : HeldWrites::Read(HeldWrites::All("a")))
      held += (held.empty() ? "" : " ") + path + "=" + json;
    CHECK(held == each.held);
  }
}

TEST_CASE("Of two writes to one place the one from after the sign-in counts") {
  Game game;
  SaveManager::playerData();
  HeldWrites::Hold({{"users/mira/private/e", "2"}}, false);
  HeldWrites::Hold({{"users/$uid//private/e", "1"}, {"users/$uid/private/f", "3"}}, true);
  HeldWrites::GiveUser("mira");
  CHECK(HeldWrites::Read(HeldWrites::All("mira")) ==
        HeldWrites::Texts{{"users/mira/private/e", "2"}, {"users/mira/private/f", "3"}});
}

TEST_CASE("A write that was overtaken isn't taken for the newer one") {
  Game game;
  SaveManager::playerData();
  const auto first = HeldWrites::Hold({{"users/a/b", "1"}}, false);
  HeldWrites::Hold({{"users/a/b", "2"}}, false);
  const auto third = HeldWrites::Hold({{"users/a/b", "1"}}, false);
  HeldWrites::Release(first);
  CHECK(!HeldWrites::IsEmpty());
  HeldWrites::Release(third);
  CHECK(HeldWrites::IsEmpty());
}

TEST_CASE("A player goes on on another machine, with an account of a provider") {
  CloudFixture cloud;
  const Credential mira{"facebook", "Mira"};
  nlohmann::json left;
  std::string id;
  {
    CloudGame first(cloud.address);
    SaveManager::playerData().publicData.playerName = "Mira \u00fc";
    BackendManager::UpdatePlayerData({&SaveManager::playerData().publicData.playerName});
    id = BackendManager::User()->UserId;
    BackendManager::Instance()->Auth->LinkWithCredential(mira);
    Game::Frames(0.1f);
    CHECK(BackendManager::User()->UserId == id);
    CHECK(BackendManager::Instance()->Auth->IsUserLinkedTo(AuthType::Facebook));
    left = CloudGame::Local();
  }
  CloudGame second(cloud.address);
  CHECK(BackendManager::User()->UserId != id);
  // It belongs to somebody already: linking becomes a sign-in there.
  BackendManager::Instance()->Auth->LinkWithCredential(mira);
  Game::Frames(0.1f);
  REQUIRE(BackendManager::User()->UserId == id);
  BackendManager::FetchPlayerDataFromServer({[](PlayerParts parts, Failure failure) {
    CHECK(!failure);
    SaveManager::PopulateSaveData(parts.privateJson, parts.publicJson, parts.socialJson);
  }});
  Game::Frames(0.1f);
  CHECK(CloudGame::Local() == left);
}

TEST_CASE("An e-mail address signs in with its password only") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  static RunState<std::string> heard;
  const auto signIn = [](const char* email, const char* password) {
    BackendManager::Instance()->Auth->SignInUsingEmail(email, password, {[](RequestResult<BackendUser> user) {
                                                         *heard = user.result ? user.result->UserId
                                                                              : user.exceptions.messages.front();
                                                       }});
    Game::Frames(0.1f);
    return *heard;
  };
  const std::string id = signIn("mira@lorvane.test", "golden bird");
  CHECK(BackendManager::User()->UserId == id);
  CHECK_FALSE(BackendManager::Instance()->Auth->IsAnonymous());
  CHECK(signIn("theo@lorvane.test", "golden bird") != id);
  CHECK(signIn("mira@lorvane.test", "golden vane") == "the password is wrong");
  CHECK(signIn("mira@lorvane.test", "short") == "a password has 8 to 200 characters");
  CHECK(signIn("mira", "golden bird") == "that is no e-mail address");
  CHECK(signIn("mira@lorvane.test", "golden bird") == id);
}

TEST_CASE("Who has lost the session of an Apple account is asked to sign in again") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  for (const auto& [account, isAsked] : {std::pair("Mira", true), {"Nobody", false}}) {
    Preferences::SetText("apple_userid", account);
    game.Restart();
    CHECK(Core::Instance()->windowManager->IsWindowCurrentlyActive("WProviderAccount") == isAsked);
    CHECK(Preferences::GetText("apple_userid") == (isAsked ? account : ""));
  }
  // Linked to it, there is nothing to ask.
  BackendManager::Instance()->Auth->LinkWithCredential(Credential{"apple", "Juna"});
  Game::Frames(0.1f);
  Preferences::SetText("apple_userid", "Juna");
  game.Restart();
  CHECK_FALSE(Core::Instance()->windowManager->IsWindowCurrentlyActive("WProviderAccount"));
}

TEST_CASE("What the cloud can't do yet is refused, and who asked hears of it once") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  static RunState<std::vector<int>> answers;
  const OnResponse<> untyped{[](std::optional<WebRequestError> error, std::optional<WebRequestResponse<>> response) {
    answers->push_back(error && !response ? error->errorCode : 0);
  }};
  const OnResponse<JsonText> typed{
      [](std::optional<WebRequestError> error, std::optional<WebRequestResponse<JsonText>> response) {
        answers->push_back(error && !response ? error->errorCode : 0);
      }};
  WebRequestManager::CallFunction("NoSuchFunction", {{"teamId", "t"}}, untyped);
  WebRequestManager::CallFunction("NoSuchFunction", std::string(), typed);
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
  Files::Write(cloud.seeds, R"({"remoteConfiguration":
    {"min_version":"9.0","current_version":"9.1","daily_bonus_variant":4294967297,"connect_facebook_gift_variant":1}})");
  cloud.Restart();
  CloudGame game(cloud.address);
  const auto isForced = [] {
    auto* window = Core::Instance()->windowManager->ShowWindow("AllScene/WUpdateApp")->Get<WUpdateApp>();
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

  cloud.Stop();
  game.Restart();
  CHECK(isForced());
  for (const char* version : {"", "1", "soon", "9.", "1.0", "1.0.0", "9.0.0.0.0"})
    CHECK_MESSAGE(!WUpdateApp::IsNewer(version), version);
}

TEST_CASE("An answer of the wrong kind is a failed one, wherever it comes") {
  CloudFixture cloud;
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
      const bool isMeant = alsoStream || !request.address.ends_with("/events");
      return HttpClient::Trouble{.answer = isMeant ? std::optional<std::string>(answer) : std::nullopt};
    };
  };
  static RunState<std::string> heard;
  BackendManager::Instance()->DB->ListenToChildren(
      "users/" + BackendManager::User()->UserId + "/public/a",
      {[](BackendDbManager::Change, std::string key, Snapshot) { *heard += key; }});
  answerAll(false);
  SaveManager::playerData().privateData.totalGems = 7;
  BackendManager::UpdatePlayerData({&SaveManager::playerData().privateData.totalGems});
  BackendManager::FetchFriends({[](auto, Failure failure) { *heard += failure ? "" : "friends "; }});
  BackendManager::GetCountry({[](Failure failure, std::string) { *heard += failure ? "" : "country "; }});
  BackendManager::Instance()->rcManager->FetchData({[](bool isNew) { *heard += isNew ? "config " : ""; }});
  BackendManager::GenerateInvitationURI({[](std::string) {}});
  Game::Frames(0.1f);
  if (*answer != '{') {
    CHECK(*heard == (answer == std::string("null") ? "friends " : ""));  // the player has none
    CHECK_FALSE(HeldWrites::IsEmpty());
  }

  // Nor does such an answer open a connection, and the next try is a good one.
  cloud.Restart();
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
  Game::Frames(5);
  *HttpClient::trouble = nullptr;
  Game::Frames(5);
  CHECK_FALSE(*BackendManager::IsOnline);
  Game::Frames(5);
  CHECK(*BackendManager::IsOnline);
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
  database.Set(box, R"({"e":{"theo":[1]},"g":"none"})", {});
  CHECK(fetchAll() == "0 failed, 0 failed");
  database.Set(box, "null", {});
  CHECK(fetchAll() == "0 friends, 0 mails");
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
}

TEST_CASE_FIXTURE(Game, "A wait can be called off, also by its own action, and counts the game's time") {
  static RunState<std::string> heard;
  static RunState<std::string> own;
  BackendManager* manager = BackendManager::Instance();
  const auto wait = [manager](float seconds, const char* what) {
    return manager->SetTimeout(seconds, {manager, [manager, what] {
                                           *heard += what;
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
