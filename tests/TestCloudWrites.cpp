/*
 * Plays a game against a cloud that the test can stop, restart, slow down or rob of its files, and
 * checks that both end up with the same record. Saving turns changes into held writes; they are
 * sent while frames run and let go once the cloud has answered. Most tests therefore change data,
 * save, run frames, and then compare the remote record with the local one or look at what is still
 * held. Player data, held writes and the injected connection trouble are shared state, so their
 * order of use matters. Some tests exercise the held writes alone, without a cloud.
 */
#include "CloudGame.h"
#include "backend/auth/BackendAuthManager.h"
#include "backend/cloud/BackendManager.h"
#include "backend/cloud/HeldWrites.h"
#include "backend/http/HttpClient.h"
#include "cloud/Store.h"
#include "engine/Json.h"
#include "engine/Preferences.h"
#include "engine/Setup.h"
#include "foundation/SaveManager.h"
#include "pilot/Pilot.h"
#include "vaza/dialogues/DialogueData.h"
#include "vaza/dialogues/DialogueEventData.h"
#include "vaza/dialogues/DialogueManager.h"

TEST_CASE("What changes offline, before the start or before a kill reaches the cloud later") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  SaveManager::publicData().currentLevelPlayed = 5;  // else a start resets the coins
  SaveManager::SaveGame();
  PrivateData& data = SaveManager::privateData();
  // Saving is part of the step, since a changed member by itself is just memory.
  const auto set = [](auto& member, int value) {
    member = value;
    SaveManager::SaveGame();
  };

  cloud.Stop();
  set(data.totalCoins, 1);
  Game::Frames(0.1f);
  // The write can't have arrived, as the cloud is stopped, so it must still be held.
  CHECK(!HeldWrites::IsEmpty());
  set(data.totalGems, 2);
  cloud.Restart();
  // Leaves time to connect again. The gems were changed without a frame before the restart, so
  // both changes have to arrive now.
  Game::Frames(5);
  CHECK(HeldWrites::IsEmpty());
  CHECK(CloudGame::Remote() == CloudGame::Local());

  // The answer never comes: the game is started again first.
  set(data.totalCoins, 3);
  SaveManager::SaveGame();
  // No frame runs after the save, so the game goes down before it can see an answer. The new start
  // has to find the change in its own files and send it.
  game.Restart();
  CHECK(SaveManager::privateData().totalCoins == 3);
  // In the cloud's private record "e" holds the coins and "f" the gems; later tests read them by
  // these names.
  CHECK(CloudGame::Remote()["private"]["e"] == 3);
  CHECK(HeldWrites::IsEmpty());
}

TEST_CASE("What is written with a token that has ended isn't lost, however large it is") {
  std::int64_t now = 1'800'000'000'000;
  // The cloud takes its time from this variable by reference, so moving it ages the token without
  // waiting.
  CloudFixture cloud([&now] { return now; });
  CloudGame game(cloud.address);
  Game::Frames(1);
  now += 2 * 3'600'000;  // the device slept longer than the token lived
  constexpr std::size_t pieces = 600;
  // 600 entries make a single large write. It is first sent with the ended token, so it has to
  // survive the refusal and go out again whole.
  SaveManager::privateData().freeDecorSaveDatas.resize(pieces);
  SaveManager::SaveGame();
  Game::Frames(2);
  CHECK(CloudGame::Read("users/$uid/private/db").size() == pieces);
}

TEST_CASE("Nothing is lost on a connection that drops, delays and repeats") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  PrivateData& data = SaveManager::privateData();
  // The trouble function refers to this local counter, so it has to be taken away before the test
  // ends.
  int count = 0;
  *HttpClient::trouble = [&count](const HttpRequest&) {
    // Every third request is late, every fifth is lost, and every seventh arrives but its answer
    // doesn't. After number 7 the cloud has the write and the game doesn't know it, so the same
    // write comes twice. Number 15 is both late and lost.
    ++count;
    return HttpClient::Trouble{
        .delay = count % 3 == 0 ? 0.3f : 0, .isLost = count % 5 == 0, .answerIsLost = count % 7 == 0};
  };
  // Sixty saves 0.05 seconds apart: a delay of 0.3 seconds spans six of them, so late requests
  // overlap with newer values of the same members. The amulets change one entry in turn, which
  // tests writes into a list as well.
  for (int i = 0; i < 60; ++i) {
    data.totalCoins = data.totalGems = i;
    data.currentAmulet[i % 4] = i;
    SaveManager::SaveGame();
    Game::Frames(0.05f);
  }
  *HttpClient::trouble = nullptr;
  BackendManager::UpdatePendingPlayerData();
  Game::Frames(1);
  CHECK(HeldWrites::IsEmpty());
  CHECK(CloudGame::Remote() == CloudGame::Local());
}

TEST_CASE("However much changes meanwhile, a slow cloud has all of it two answers later") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  Game::Frames(1);
  *HttpClient::trouble = [](const HttpRequest&) { return HttpClient::Trouble{.delay = 1}; };
  // The changes go on for three seconds while each answer takes one, so many saves happen during a
  // single request.
  for (int i = 1; i <= 30; ++i) {
    SaveManager::privateData().totalCoins = i;
    SaveManager::SaveGame();
    Game::Frames(0.1f);
  }
  // Time for two answers of a second each and a little more: one for the request under way and one
  // for all that gathered behind it. Sending the 30 saves one after another would take far longer.
  Game::Frames(2.2f);
  CHECK(HeldWrites::IsEmpty());
  *HttpClient::trouble = nullptr;
  CHECK(CloudGame::Remote() == CloudGame::Local());
}

// Sets up one dialogue that counts as not yet shown and starts it. The tests rely on a dialogue
// being open, so a failed start ends them here. The caller has to end it if the writes it keeps
// back are to go out.
static DialogueManager& BeginDialogue() {
  DialogueData::Instance().Rows = {{.Mode = "Dialog", .Text = "Tea?"}};
  DialogueEventData::Instance().Rows = {{0, "Test", {}, 1, 1}};
  SaveManager::privateData().dialogueShowed.assign(1, false);
  DialogueManager& dialogues = Dialogues();
  REQUIRE(dialogues.CheckForAvailableTutorial(false));
  return dialogues;
}

TEST_CASE("What changes during a dialogue reaches the cloud once it has ended") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  PrivateData& data = SaveManager::privateData();
  DialogueManager& dialogues = BeginDialogue();
  data.totalGems = 7;
  SaveManager::SaveGame();
  data.totalCoins = 8;
  // The save above waits for the end of the dialogue, but this call names one member and sends it
  // at once. So the coins are in the cloud while the gems, changed earlier, aren't.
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
  int& gems = SaveManager::privateData().totalGems;
  *HttpClient::trouble = [](const HttpRequest& request) {
    return HttpClient::Trouble{.delay = request.address.ends_with("/events") ? 3.f : 0};
  };
  // Just the event stream is delayed, by three seconds, so two seconds after the restart the game
  // is still offline although other requests would get through.
  cloud.Restart();
  Game::Frames(2);
  CHECK_FALSE(*BackendManager::IsOnline);
  // 7 is saved while offline and has to wait for the connection; 9 is saved during a dialogue,
  // which keeps it back. When the connection returns, the waiting write must not put the older 7
  // into the cloud as the final value.
  gems = 7;
  SaveManager::SaveGame();
  BeginDialogue();
  gems = 9;
  SaveManager::SaveGame();
  Game::Frames(5);
  CHECK(*BackendManager::IsOnline);
  CHECK(HeldWrites::IsEmpty());
  CHECK(CloudGame::Read("users/$uid/private/f") == 9);
}

TEST_CASE("A write that failed is sent again while the connection stands") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  // Static, because the trouble function stays in place after the test and must not refer to its
  // frame.
  static RunState<int> lost;
  *HttpClient::trouble = [](const HttpRequest& request) {
    return HttpClient::Trouble{.isLost = request.method == "PATCH" && (*lost)++ < 2};
  };
  SaveManager::privateData().totalGems = 7;
  SaveManager::SaveGame();
  Game::Frames(0.1f);
  CHECK(!HeldWrites::IsEmpty());
  // The first two PATCH requests are lost, and the count rises for PATCH alone, so other traffic
  // doesn't use up the losses. No further save happens, so the third try has to come from the game
  // itself.
  Game::Frames(30);
  CHECK(*BackendManager::IsOnline);
  CHECK(HeldWrites::IsEmpty());
  CHECK(CloudGame::Remote() == CloudGame::Local());
}

TEST_CASE("A game whose stream has ended without its notice begins a new one") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  // The store is opened beside the running cloud. The range covers the keys that begin with
  // "stream/", since '0' follows '/', so the game's stream is gone without word to the game.
  std::string error;
  // As another cloud does when the stream's own one no longer answers.
  Store::Open(cloud.place, error)->DeleteRange("stream/", "stream0");
  // This change must still arrive, and the game must be online again at the end.
  SaveManager::privateData().totalGems = 7;
  SaveManager::SaveGame();
  Game::Frames(10);
  CHECK(*BackendManager::IsOnline);
  CHECK(HeldWrites::IsEmpty());
  CHECK(CloudGame::Read("users/$uid/private/f") == 7);
}

TEST_CASE("The cloud never has a change without those before it") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  static RunState<int> lost;
  *HttpClient::trouble = [](const HttpRequest& request) {
    return HttpClient::Trouble{.isLost = request.method == "PATCH" && (*lost)++ == 0};
  };
  PrivateData& player = SaveManager::privateData();
  // This request is lost. When the coins change next, the request that carries them must bring the
  // gems too; otherwise the cloud would show a later state without the earlier one.
  player.totalGems = 7;
  SaveManager::SaveGame();
  Game::Frames(0.1f);
  player.totalCoins = 8;
  SaveManager::SaveGame();
  Game::Frames(0.1f);
  CHECK(CloudGame::Read("users/$uid/private/e") == 8);
  CHECK(CloudGame::Read("users/$uid/private/f") == 7);
}

TEST_CASE("Held writes never overlap") {
  struct Write {
    const char* path;
    const char* json;
  };
  // The writes are held in the given order, and "held" is what must be left, as path=json with
  // spaces between. A path that differs in extra slashes is the same place, and the newest
  // spelling stays. Writing 3 to index 1 turns [1,2] into [1,3]; writing to index 5 would leave a
  // gap, so the list becomes an object with the keys 0, 1 and 5.
  struct Case {
    const char* what;
    std::vector<Write> writes;
    const char* held;
  };
  const std::vector<Case> cases = {
      {"a newer value counts, in any spelling", {{"users/a/b", "1"}, {"users/a//b/", "2"}}, "users/a//b/=2"},
      {"a parent drops its children", {{"users/a/b/c", "1"}, {"users/a/b", "{}"}}, "users/a/b={}"},
      {"a child goes into its parent",
       {{"users/a/", R"({"b":[1,2]})"}, {"users/a/b/1", "3"}},
       R"(users/a/={"b":[1,3]})"},
      {"what is removed goes out of its parent",
       {{"users/a", R"({"b":1,"c":2})"}, {"users/a/b", "null"}},
       R"(users/a={"c":2})"},
      {"a list that gets a child far behind its end keeps the others",
       {{"users/a", R"([1,2])"}, {"users/a/5", "3"}},
       R"(users/a={"0":1,"1":2,"5":3})"},
      {"names only begin alike", {{"users/a/b", "1"}, {"users/a/bc", "2"}}, "users/a/b=1 users/a/bc=2"},
  };
  Game game;
  SaveManager::playerData();
  for (const Case& each : cases) {
    CAPTURE(each.what);
    // Held writes outlast a case, so the ones before would otherwise merge with these.
    HeldWrites::Clear();
    for (const Write& write : each.writes) HeldWrites::Hold({{write.path, write.json}});
    std::string held;
    for (const auto& [path, json] : HeldWrites::Read(HeldWrites::All("a")))
      held += (held.empty() ? "" : " ") + path + "=" + json;
    CHECK(held == each.held);
  }
}

TEST_CASE("Of two writes to one place the one from after the sign-in counts") {
  Game game;
  // Older games kept some in a list of their own.
  SaveManager::playerData().pendingRawDataToSave["users/$uid//private/e"] = "1";
  // The place "e" is now known twice, in the old list without a user and here with one. When the
  // user is given, both mean the same place, in spite of the double slash, and the 2 written for
  // mira must win over the 1. "f" has no rival and just gets the user's name.
  HeldWrites::Hold({{"users/mira/private/e", "2"}});
  HeldWrites::Hold({{"users/$uid/private/f", "3"}});
  HeldWrites::GiveUser("mira");
  CHECK(HeldWrites::Read(HeldWrites::All("mira")) ==
        HeldWrites::Texts{{"users/mira/private/e", "2"}, {"users/mira/private/f", "3"}});
}

TEST_CASE("A write that was overtaken isn't taken for the newer one") {
  Game game;
  SaveManager::playerData();
  // The first and the third write have the same path and the same value. Releasing the first, as
  // its late answer would, must not drop the third, so comparing content isn't enough to tell them
  // apart.
  const auto first = HeldWrites::Hold({{"users/a/b", "1"}});
  HeldWrites::Hold({{"users/a/b", "2"}});
  const auto third = HeldWrites::Hold({{"users/a/b", "1"}});
  HeldWrites::Release(first);
  CHECK(!HeldWrites::IsEmpty());
  HeldWrites::Release(third);
  CHECK(HeldWrites::IsEmpty());
}

TEST_CASE("When the cloud has lost all it had, the player's record goes into a new account") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  const std::string id = BackendManager::User()->UserId;
  // The database goes together with its -wal and -shm companions while the cloud is stopped, so
  // the new start finds neither accounts nor records.
  cloud.Stop();
  for (const char* end : {"", "-wal", "-shm"}) Files::Delete(cloud.folder.path + "/cloud.db" + end);
  cloud.Start();
  Game::Frames(5);
  SaveManager::privateData().totalGems = 7;
  SaveManager::SaveGame();
  Game::Frames(5);
  REQUIRE(BackendManager::IsAuthLoggedIn());
  // The old account no longer exists, so the game has to get a new one and carry its own record
  // over instead of taking an empty one from the cloud.
  CHECK(BackendManager::User()->UserId != id);
  CHECK(SaveManager::privateData().totalGems == 7);
  CHECK(HeldWrites::IsEmpty());
  CHECK(CloudGame::Remote() == CloudGame::Local());
}

TEST_CASE("A damaged file of the game's own cloud costs the player nothing") {
  // First the whole file becomes 10,000 letters and isn't a database at all; then the same letters
  // overwrite bytes 20,000 to 29,999, so the beginning stays intact and the damage lies deeper.
  for (const bool isInOnePlace : {false, true}) {
    CAPTURE(isInOnePlace);
    CloudGame game("own");
    SaveManager::publicData().currentLevelPlayed = 5;  // else a start resets the coins
    SaveManager::privateData().totalCoins = 7;
    SaveManager::SaveGame();
    Game::Frames(0.1f);
    // The engine has to let go of the file before it is changed. The companions are deleted so
    // that the log can't supply content the damage is meant to destroy.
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
    CHECK(SaveManager::privateData().totalCoins == 7);
    CHECK(CloudGame::Remote() == CloudGame::Local());
    // The broken file is kept under another name, and a new one has taken its place.
    CHECK(Files::Exists(file + ".damaged"));
  }
}

TEST_CASE("Whichever file is lost, the record of the account and that of the game stay") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  // Runs a few frames so that the last save gets out, stops the engine and deletes the files whose
  // names begin with the given text. The paths are gathered first, because deleting while the
  // folder is being walked may or may not affect the walk. Finding none fails the test, so a
  // renamed file can't make it pass unnoticed.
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
  SaveManager::publicData().playerName = "Mira";
  SaveManager::SaveGame();
  const std::string id = BackendManager::User()->UserId;

  // The session is still there, so the account is the same, but the local record starts anew. That
  // fresh record must not overwrite the name stored in the cloud.
  restartWithout("playerData");
  CHECK(BackendManager::User()->UserId == id);
  CHECK(SaveManager::publicData().playerName != "Mira");
  CHECK(CloudGame::Read("users/$uid/public/a") == "Mira");

  // The other way round: without a session the game gets a new account, and the record it still
  // has goes there.
  restartWithout("cloud.session");
  CHECK(BackendManager::User()->UserId != id);
  CHECK(CloudGame::Remote() == CloudGame::Local());
}
