/*
 * Plays the way from the first scene through the title to the home scene, with a cloud that
 * answers, lags, stops or comes back. CloudFixture runs the cloud, and Visit is a player with some
 * progress who starts the game, taps Play and is then looked at by scene and top window. Delays
 * are set through HttpClient::trouble, and Frames lets game time pass, so the tests can state how
 * long a player waits. A SUBCASE runs its whole test again with other values.
 */
#include "CloudGame.h"
#include "backend/auth/BackendAuthManager.h"
#include "backend/bundles/AssetBundleManager.h"
#include "backend/cloud/BackendDbManager.h"
#include "backend/config/ABTestManager.h"
#include "backend/http/HttpClient.h"
#include "engine/Clock.h"
#include "engine/Preferences.h"
#include "engine/Scenes.h"
#include "engine/Text.h"
#include "engine/TextInput.h"
#include "engine/World.h"
#include "events/RemoteEventManager.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/SaveFile.h"
#include "foundation/SaveManager.h"
#include "shell/Constants.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/language/RightToLeft.h"
#include "shell/title/StartGame.h"
#include "shell/title/TitleSceneController.h"
#include "shell/windows/WChangeName.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "social/tournaments/TournamentManager.h"
#include "vaza/rooms/WDownloadDecor.h"

TEST_CASE_FIXTURE(Game, "a name is kept as it was typed, without blanks around it") {
  Core::Instance()->Init();
  std::string& name = SaveManager::publicData().playerName;
  // Opens the window, types and confirms, and returns what the field shows. That is read before
  // the windows are closed, which also removes a window that stayed open because the name was
  // refused.
  const auto type = [&](const char* typed) {
    auto* window = Windows().ShowWindow("Title/WChangeName", WChangeNameData())->Get<WChangeName>();
    Frames(0.3f);
    window->nameInput->SetValue(typed);
    window->OnButtonClick("ok");
    const std::string shown = window->nameInput->text->text;
    Windows().CloseAllWindow();
    Frames(0.1f);
    return shown;
  };
  type(" Mia Wind  ");
  CHECK(name == "Mia Wind");
  // These leave nothing to see once tags, blanks and characters without a shape are taken away, so
  // the earlier name has to stay.
  for (const char* nothing :
       {"\u3000 ", "<b></b>", "<color=red> </color>", "<sprite name=gem>", "\u200B\u2060", "\u3164"}) {
    CAPTURE(nothing);
    type(nothing);
    CHECK(name == "Mia Wind");
  }
  // Looks like the start of a tag but is none, so it is a name like others.
  type("<3");
  CHECK(name == "<3");
  const std::string arabic = "ليلى";
  // The field shows the text prepared for display, while the save keeps the letters as typed.
  CHECK(type(arabic.c_str()) == Utilities::TryFixArabicText(arabic));
  CHECK(name == arabic);
}

namespace {

// Mia, who has played a while, from the first scene on.
struct Visit : CloudGame {
  explicit Visit(const std::string& address) : CloudGame(address) {
    PlayerData& player = SaveManager::playerData();
    player.publicData.playerName = "Mia";
    player.publicData.currentLevelPlayed = 5;
    constexpr int allDialogues = 200;
    // Marks the dialogues as shown, so that none of them opens over what a test looks for.
    player.privateData.dialogueShowed.assign(allDialogues, true);
    Enter();
  }
  // Hides the base's Restart, which doesn't enter the title by itself; a test that must set
  // something in between calls the base's.
  void Restart() {
    CloudGame::Restart();
    Enter();
  }
  static void Enter() {
    StartGame();
    Frames(3);
  }
  static void Connect() {
    BackendManager::Instance()->Auth->LinkWithCredential(Credential{"google", "Mira"});
    Frames(1);
  }
  static void Play() { World::Find<TitleSceneController>()->OnButtonClicked("play"); }
  // The scene may already be active while its loading is still under way, so both are asked.
  static bool IsAt(int scene) { return Scenes::ActiveIndex() == scene && !Core::Instance()->isLoadingScene; }
  static bool IsOnTop(const char* window) { return Windows().IsWindowCurrentlyActive(window); }
};

}  // namespace

TEST_CASE("Who waits too long for the cloud can try again, or play without it") {
  CloudFixture cloud;
  Visit visit(cloud.address);
  int next = SceneID::TitleScene;
  const char* answer = "pos";
  SUBCASE("again") {}
  SUBCASE("without") {
    answer = "neg";
    next = SceneID::DecorScene;
  }
  Visit::Connect();
  Visit::Play();
  BackendManager& backend = *BackendManager::Instance();  // which gets no answer any more:
  backend.DB = std::make_unique<BackendDbManager>(*backend.Auth->Client(), cloud.address);
  // No window after 29 seconds, but one after 31: the wait ends at about half a minute.
  Game::Frames(29);
  CHECK_FALSE(Visit::IsOnTop("WInfo"));
  Game::Frames(2);
  REQUIRE(Visit::IsOnTop("WInfo"));
  World::Find<WInfo>()->OnButtonClick(answer);
  Game::Frames(4);
  CHECK(Visit::IsAt(next));
  CHECK_FALSE(Core::Instance()->BlockInput());
  // Trying again leads back to the title first, and a second tap on Play then gets through.
  // Without the cloud, the player is home already.
  if (next != SceneID::TitleScene) return;
  Visit::Play();
  Game::Frames(4);
  CHECK(Visit::IsAt(SceneID::DecorScene));
}

TEST_CASE("Home and its events wait for a single answer of a distant cloud: whose record counts") {
  CloudFixture cloud;
  Visit visit(cloud.address);
  SaveManager::publicData().currentLevelPlayed = SeasonalManager::LEVEL_TO_UNLOCK;
  float answers = 0;
  SUBCASE("that of who is a guest is known") {}
  SUBCASE("that of who has an account is asked for") {
    answers = 1;
    // Connects before the delay is set, so signing in itself costs no time here.
    Visit::Connect();
  }
  constexpr float way = 2;  // on which the house comes closer
  *HttpClient::trouble = [](const HttpRequest&) { return HttpClient::Trouble{.delay = 1}; };
  Visit::Play();
  // With a second's delay for each request, a guest gets 2 + 0 = 2 seconds and an account 2 + 1 =
  // 3. Two requests that wait for each other would take longer than that.
  Game::Frames(way + answers);
  CHECK(Scenes::ActiveIndex() == SceneID::DecorScene);
  CHECK(RemoteEvents().initialized);
  CHECK_FALSE(Season().IsAwaited());
}

TEST_CASE("Who comes back to a contest's room sees that a distant cloud is asked for it") {
  CloudFixture cloud;
  Visit visit(cloud.address);
  SaveManager::privateData().isFreeDecorRoom = true;
  SaveManager::publicData().currentRoomFreeDecor = 1;
  *HttpClient::trouble = [](const HttpRequest&) { return HttpClient::Trouble{.delay = 1}; };
  Visit::Play();
  // Shorter than the one second of delay, so the answer is still on its way.
  Game::Frames(0.6f);
  CHECK(Visit::IsOnTop("WLoading"));
}

TEST_CASE("On a new device the room is downloaded, or the first one is home") {
  CloudFixture cloud;
  Visit visit(cloud.address);
  int& room = SaveManager::publicData().currentRoom;
  const char* answer = "download";
  room = 3;
  SUBCASE("downloaded") {}
  SUBCASE("not wanted") { answer = "cancel"; }
  Visit::Play();
  Game::Frames(1);
  REQUIRE(Visit::IsOnTop("WDownloadDecor"));
  World::Find<WDownloadDecor>()->OnButtonClick(answer);
  Game::Frames(5);
  CHECK(Visit::IsAt(SceneID::DecorScene));
  // Compares the text rather than the pointers. Whoever cancels lands in room 0, the first one.
  CHECK(room == (answer == std::string("cancel") ? 0 : 3));
}

TEST_CASE("Whoever has an older copy of the room gets the new one unasked") {
  CloudFixture cloud;
  Visit visit(cloud.address);
  SaveManager::publicData().currentRoom = 3;
  const std::string address = AssetBundleManager::AddressOf("decor_3"), older = "older";
  // Pretends that a copy with another hash is stored: an empty entry in kept, and the preferences
  // that name its address and hash.
  AssetBundleManager::Instance()->kept[{address, older}] = {};
  Preferences::SetText("decor_3", address);
  Preferences::SetText("decor_hash_3", older);
  Visit::Play();
  // Nobody clicks anything here, so a window that asked would keep the player from getting home.
  Game::Frames(5);
  CHECK(Visit::IsAt(SceneID::DecorScene));
  CHECK(SaveManager::publicData().currentRoom == 3);
}

TEST_CASE("On a new device nobody is asked to download the room of a contest that is over, but told of its end") {
  CloudFixture cloud;
  Visit visit(cloud.address);
  PlayerData& player = SaveManager::playerData();
  player.privateData.isFreeDecorRoom = true;
  player.publicData.currentRoomFreeDecor = 1;
  player.privateData.currentVotingId = "beach_2020_1";
  Visit::Play();
  // Waits for both, since the message about the end has to appear at home and not on the title.
  REQUIRE(Game::Until([] { return Visit::IsAt(SceneID::DecorScene) && Visit::IsOnTop("WInfo"); }));
  CHECK_FALSE(player.privateData.isFreeDecorRoom);
}

TEST_CASE("Who doesn't want additional content goes on without it") {
  CloudFixture cloud;
  Visit visit(cloud.address);
  SaveManager::publicData().currentRoom = 77;
  AssetBundleManager::Instance()->checkAdditionalDataInInit = false;
  Visit::Play();
  Game::Frames(1);
  REQUIRE(Visit::IsOnTop("WDownloadBundle"));
  // Closing the window without a choice counts as a no, and the player gets room 0 instead of 77.
  Windows().CloseActiveWindow();
  Game::Frames(4);
  CHECK(Visit::IsAt(SceneID::DecorScene));
  CHECK(CurrentRoom() == 0);
}

TEST_CASE("Variants of the cloud hold from the start, and who has an old game is told") {
  CloudFixture cloud;
  cloud.seeds = cloud.folder.path + "/seeds.json";
  const auto start = [&](const std::string& version) {
    // The file has to be written before the cloud restarts, and the visit begins after that, so
    // that the game meets the new values at its start.
    Files::Write(cloud.seeds, R"({"remoteConfiguration": {"min_version": "1.0.0", "level_fail_gem_cost_variant": 1,
      "current_version": ")" + version +
                                  "\"}}");
    cloud.Restart();
    Visit visit(cloud.address);
    CHECK(ABTests().GetValue(Constants::AB_LEVEL_FAIL_GEM_COST, 0) == 1);
    // The window comes just for 9.1. A text that is no version, or a version that isn't newer,
    // brings none.
    CHECK(Visit::IsOnTop("WUpdateApp") == (version == "9.1"));
    Windows().CloseAllWindow();
    Game::Frames(1);
    CHECK(Visit::IsAt(SceneID::TitleScene));
  };
  for (const char* version : {"9.1", "soon", "1.0.0"}) {
    CAPTURE(version);
    start(version);
  }
}

TEST_CASE("Without the cloud the game starts and plays all the same, and what needs it comes with the connection") {
  CloudFixture cloud;
  Visit visit(cloud.address);
  // Stopped after the visit has signed in, so the restart that follows finds a known player but no
  // cloud.
  cloud.Stop();
  visit.Restart();
  Game::Frames(1);
  REQUIRE(Visit::IsAt(SceneID::TitleScene));
  Visit::Play();
  Game::Frames(4);
  CHECK(Visit::IsAt(SceneID::DecorScene));
  CHECK(Tournaments().GetAllTournamentData().empty());
  cloud.Restart();
  // The game isn't restarted: it has to find the connection again and fetch the tournaments by
  // itself.
  Game::Frames(10);
  CHECK_FALSE(Tournaments().GetAllTournamentData().empty());
}

TEST_CASE("Who has lost the save is asked before a new game begins without the cloud's copy") {
  CloudFixture cloud;
  Visit visit(cloud.address);
  // Gives the cloud its copy, from which level 5 has to come back at the end.
  SaveManager::SaveGame();
  Game::Frames(1);
  // The engine stops before the files go, so that it can't write them again. The previous save
  // goes too, as it could stand in for the lost one.
  Engine::Stop();
  for (const char* name : {"/playerData.sav", "/playerData.sav.previous"}) Files::Delete(visit.folder.path + name);
  cloud.Stop();
  visit.Restart();
  SaveManager::publicData().playerName = "Mia";
  Visit::Play();
  Game::Frames(12);
  REQUIRE(Visit::IsOnTop("WInfo"));
  cloud.Restart();
  // Trying again now works because the cloud is back, and its copy replaces the new game that had
  // begun.
  World::Find<WInfo>()->OnButtonClick("pos");
  Game::Frames(20);
  Visit::Play();
  Game::Frames(5);
  CHECK(Visit::IsAt(SceneID::DecorScene));
  CHECK(SaveManager::publicData().currentLevelPlayed == 5);
}

TEST_CASE("A newcomer plays soon, also on a network that is there but dead") {
  CloudFixture cloud;
  // A plain Game instead of a Visit, so there is no progress and no account yet. The cloud's
  // address and the consent have to be set by hand before StartGame.
  Game game;
  Setup::Set("cloud.address", cloud.address);
  Preferences::SetInt(Constants::PP_PASSED_GDPR, 1);
  bool opens = false;
  SUBCASE("from the start") {}
  SUBCASE("after the connection was made") { opens = true; }
  *HttpClient::trouble = [opens](const HttpRequest& request) {
    // A delay of 1000 seconds stands for a dead network. In the second case just the address
    // ending in /events answers at once, so the connection is made and then falls silent.
    return HttpClient::Trouble{.delay = opens && request.address.ends_with("/events") ? 0.f : 1000.f};
  };
  StartGame();
  Game::Frames(3.5f);
  REQUIRE(Visit::IsAt(SceneID::TitleScene));
  SaveManager::publicData().playerName = "Mia";
  Visit::Play();
  Game::Frames(opens ? 7 : 4);
  CHECK(Visit::IsAt(SceneID::DecorScene));
  CHECK_FALSE(Windows().CurrentActiveWindow());
  *HttpClient::trouble = nullptr;
  // With the network back, the sign-in has to follow by itself within a minute.
  Game::Frames(60);
  CHECK(BackendManager::User());
}

TEST_CASE("Content that stops coming holds up no start for long") {
  CloudFixture cloud;
  Visit visit(cloud.address);
  SaveManager::SaveGame();
  // Visit's own Restart would enter the title at once, before the delay below is set.
  visit.CloudGame::Restart();
  *HttpClient::trouble = [](const HttpRequest& request) {
    // Requests for content are known by the platform's name in their address; others are answered
    // without delay.
    const bool isContent = request.address.find(AssetBundleManager::GetPlatformName()) != std::string::npos;
    return HttpClient::Trouble{.delay = isContent ? 1000.f : 0.f};
  };
  Visit::Enter();
  // Enter has let 3 seconds pass, in which the start still waits for content; 15 more have to be
  // enough for it to give up.
  CHECK_FALSE(Visit::IsAt(SceneID::TitleScene));
  Game::Frames(15);
  CHECK(Visit::IsAt(SceneID::TitleScene));
}

TEST_CASE("Who taps Play while the connection is made goes home with the game that went on elsewhere") {
  CloudFixture cloud;
  Visit visit(cloud.address);
  Visit::Connect();
  const std::string save = visit.folder.path + "/playerData.sav";
  // Waits until the save is fully written, so that what is read next is the complete state at
  // level 5.
  SaveFile::Finish();
  const std::string before = Files::Read(save).value();
  SaveManager::publicData().currentLevelPlayed = 6;
  SaveManager::SaveGame();
  Game::Frames(0.2f);
  Engine::Stop();
  // The cloud has level 6 by now while the device gets its old file back, as if the game had gone
  // on elsewhere. The engine was stopped first, so it can't overwrite this.
  Files::Write(save, before);
  // Restarts without connecting, which is left to Begin, so that the delay applies from the first
  // request.
  visit.Game::Restart();
  *HttpClient::trouble = [](const HttpRequest& request) {
    return HttpClient::Trouble{.delay = request.address.ends_with("/events") ? 5.f : 0.f};
  };
  visit.Begin();
  Visit::Enter();
  // Enter took 3 of the 5 seconds of delay, so the connection is still being made at this tap.
  Visit::Play();
  Game::Frames(5);
  CHECK(Visit::IsAt(SceneID::DecorScene));
  CHECK(SaveManager::publicData().currentLevelPlayed == 6);
}

TEST_CASE("Who has lost the session and starts without a connection can sign in again at the next start") {
  CloudFixture cloud;
  Visit visit(cloud.address);
  BackendManager::Instance()->Auth->LinkWithCredential(Credential{"facebook", "Mira"});
  Game::Frames(1);
  // Damages the stored session, so the next start can't resume it, and with the cloud stopped it
  // can't get another either.
  Files::Write(visit.folder.path + "/cloud.session", "damaged");
  cloud.Stop();
  visit.Restart();
  Game::Frames(1);
  Visit::Play();
  Game::Frames(4);
  cloud.Restart();
  Game::Frames(60);
  // The warning is expected at this second start, after the cloud has been back for a minute.
  visit.Restart();
  CHECK(Visit::IsOnTop("WAccountWarning"));
}
