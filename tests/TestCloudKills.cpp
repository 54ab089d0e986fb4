/*
 * Kills the game and its cloud at varied moments and checks that the player's data survive it.
 * Both run in forked processes made by Begin, since the test's own process has to outlive them;
 * what lasts from one run to the next is the data in their folders. A process reports through its
 * exit status, 0 when things are right, or through memory from Share. The cases with kills play
 * and kill a number of times, start the game again on the same folder, and compare what it has
 * with what is expected.
 */
#include <sys/mman.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <array>
#include <atomic>
#include <cstdlib>
#include <cstring>
#include <random>
#include <thread>
#include <vector>

#include "CloudGame.h"
#include "DatabaseServer.h"
#include "LevelFixture.h"
#include "backend/auth/BackendAuthManager.h"
#include "backend/cloud/HeldWrites.h"
#include "economy/shop/IAPManager.h"
#include "economy/shop/IBlockClick.h"
#include "economy/shop/ShopData.h"
#include "economy/shop/TestPurchaseDialog.h"
#include "engine/Button.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "session/rules/MatchClickRule.h"
#include "shell/SceneID.h"
#include "shell/account/AccountFlow.h"
#include "shell/account/AccountRecord.h"
#include "shell/title/StartGame.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WSettings.h"
#include "vaza/decoration/DecorShopManager.h"
#include "vaza/home/DecorSceneController.h"

namespace {

// Runs in a process of its own, which ends by a kill if it doesn't end by itself. There may be no other threads when it
// begins: what one of them has locked stays locked in the new process.
template <class Run>
pid_t Begin(const Run& run) {
  // Text still in the buffer would be copied to the new process and could be printed twice, once
  // by each.
  std::fflush(stdout);
  const pid_t process = fork();
  if (process != 0) return process;
  // The new process is also killed when the one that made it dies, so no cloud or game stays
  // behind after a crash of the test.
  prctl(PR_SET_PDEATHSIG, SIGKILL);
  Log::SetPrinted(Log::Level::Error);
  // Leaves without running exit handlers and destructors of statics, which belong to the test it
  // was copied from. It flushes no output either, so whatever prints in here has to call fflush
  // itself.
  _exit(run());
}

// What processes tell each other.
template <class T>
T* Share() {
  // The memory starts as zeros and no constructor runs, so T has to be valid that way. Only
  // processes forked after this call share it.
  return static_cast<T*>(mmap(nullptr, sizeof(T), PROT_READ | PROT_WRITE, MAP_SHARED | MAP_ANONYMOUS, -1, 0));
}

void End(pid_t process) {
  kill(process, SIGKILL);
  waitpid(process, nullptr, 0);
}

// A cloud that can be killed. It keeps its port, which the system chooses at the first start.
class CloudProcess {
 public:
  CloudProcess() {
    // The port is 0 until the new process has written the one it got. From then on the address is
    // known, even while the cloud is down.
    Start();
    while (port == 0) usleep(1000);
  }
  ~CloudProcess() { Kill(); }
  void Start() {
    process = Begin([this] { return Serve(); });
  }
  void Kill() const { End(process); }
  std::string Address(const std::string& host = "127.0.0.1") const {
    return "http://" + host + ":" + std::to_string(port);
  }

 private:
  int Serve() const {
    std::string error;
    // Holds the clouds for as long as the process lives. Without HasTwoClouds one is enough, as 1
    // > 0, and the process sleeps; with it a second one starts at the same port and on the same
    // data, until 2 > 1.
    for (std::vector<std::unique_ptr<CloudServer>> clouds;;) {
      auto cloud =
          CloudServer::Start({.data = place, .seeds = Files::Assets() + "/cloud/seeds.json"}, "127.0.0.1", port, error);
      if (!cloud) {
        usleep(1000);  // the port is still taken by the one before
        continue;
      }
      port = cloud->Port();
      clouds.push_back(std::move(cloud));
      while (clouds.size() > DatabaseServer::HasTwoClouds()) pause();
    }
  }

  const Folder folder;
  const std::string place = DatabaseServer::PlaceFor(folder.path);
  std::atomic<int>& port = *Share<std::atomic<int>>();
  pid_t process = 0;
};

void StartGame(const std::string& folder, const std::string& address) {
  Engine::Start({.dataFolder = folder});
  Setup::Set("cloud.address", address);
  Core::Instance()->Init();
}

// Until the condition holds. Time passes faster than on a clock.
template <class Condition>
bool PlayUntil(const Condition& condition) {
  return WaitFor(condition, [] { Engine::Frame(0.01f, false); });
}

// Changes something in every frame, as features do.
int Play(const std::string& folder, const std::string& address, unsigned seed) {
  StartGame(folder, address);
  std::minstd_rand random(seed);
  PlayerData& player = SaveManager::playerData();
  PrivateData& data = player.privateData;
  player.publicData.currentLevelPlayed = 5;  // else a start resets the coins
  SaveManager::SaveGame();
  for (;;) {
    Engine::Frame(0.002f, false);
    usleep(2000);
    const int value = static_cast<int>(random() % 1000);
    data.currentAmulet[random() % data.currentAmulet.size()] = value;
    data.totalGems = value;
    data.totalCoins = value;
    SaveManager::SaveGame();
  }
}

// Whether the cloud's record becomes the game's.
bool IsSame() {
  nlohmann::json local, remote;
  // Writes may still be on their way, so there are up to 20 tries, 0.1 seconds apart. Equal
  // records don't count while HeldWrites isn't empty, as a held write could still change the
  // cloud's.
  for (int left = 20; left > 0; --left) {
    local = CloudGame::Local(), remote = CloudGame::Remote();
    if (HeldWrites::IsEmpty() && local == remote) return true;
    Game::Frames(0.1f);
  }
  std::printf("%s\n", nlohmann::json::diff(local, remote).dump().c_str());
  std::fflush(stdout);
  return false;
}

// Starts the game once more and lets it come to rest.
int Compare(const std::string& folder, const std::string& address) {
  StartGame(folder, address);
  PlayUntil([] { return BackendManager::User() && HeldWrites::IsEmpty(); });
  for (int i = 0; i < 10; ++i) Game::Frames(0.1f);
  return IsSame() ? 0 : 1;
}

}  // namespace

TEST_CASE(
    "Who starts before the cloud does gets an account once it answers, and keeps it at another of its addresses") {
  CloudProcess cloud;
  // Started once to learn its port and then killed, so the first game begins with an address where
  // nothing answers yet.
  cloud.Kill();
  const Folder gameFolder;

  using Id = std::array<char, 64>;
  // Zeros until a process writes its id. Copying at most 63 characters leaves the last one 0, so
  // each id also reads as a C string.
  Id* ids = Share<std::array<Id, 2>>()->data();
  const auto play = [&](const char* host, Id& id) {
    return Begin([&, host] {
      StartGame(gameFolder.path, cloud.Address(host));
      PlayUntil([] { return BackendManager::User() && HeldWrites::IsEmpty(); });
      BackendManager::User()->UserId.copy(id.data(), id.size() - 1);
      return 0;
    });
  };
  const pid_t early = play("127.0.0.1", ids[0]);
  usleep(300'000);
  CHECK(ids[0][0] == 0);
  cloud.Start();
  waitpid(early, nullptr, 0);
  waitpid(play("localhost", ids[1]), nullptr, 0);
  CHECK(std::string(ids[0].data()).size() > 20);
  CHECK(ids[0] == ids[1]);
}

TEST_CASE("The cloud's record equals the game's after kills of both at any moment") {
  CloudProcess cloud;
  const Folder gameFolder;
  std::filesystem::create_directories(gameFolder.path);
  std::minstd_rand random(7);

  const char* wanted = std::getenv("KILLS");  // many more in the long tests
  for (int left = wanted ? std::atoi(wanted) : 12; left > 0; --left) {
    // The seed for Play is drawn in the new process from its copy of random. That doesn't move the
    // one here on, but the draws below do, so the rounds don't repeat one seed.
    const pid_t game = Begin([&] { return Play(gameFolder.path, cloud.Address(), random()); });
    usleep(50'000 + random() % 150'000);
    // In about a third of the rounds the cloud dies first, while the game plays on and has to
    // reach the new one at the same port.
    if (random() % 3 == 0) {
      cloud.Kill();
      cloud.Start();
      usleep(random() % 50'000);
    }
    CHECK(waitpid(game, nullptr, WNOHANG) == 0);  // it runs until it's killed
    End(game);
  }
  int result = 1;
  // The status is 0 just for a process that ended by itself with 0; a kill or another exit code
  // gives something else, and the 1 from above stays if the wait fails.
  waitpid(Begin([&] { return Compare(gameFolder.path, cloud.Address()); }), &result, 0);
  CHECK(result == 0);
}

TEST_CASE("A game that ends right after it has signed up fills its account at the next start") {
  CloudProcess cloud;
  const Folder folder;
  std::filesystem::create_directories(folder.path);
  int result = 1;
  waitpid(Begin([&] {
            StartGame(folder.path, cloud.Address());
            return PlayUntil([] { return BackendManager::User() != nullptr; }) ? 0 : 1;
          }),
          &result, 0);
  REQUIRE(result == 0);
  waitpid(Begin([&] { return Compare(folder.path, cloud.Address()); }), &result, 0);
  CHECK(result == 0);
}

namespace {

// Level and coins get the same number, so 3 marks the guest's game and 30 the account's, and a mix
// of the two shows.
void SetGame(int level) {
  PlayerData& player = SaveManager::playerData();
  player.publicData.currentLevelPlayed = level;
  player.privateData.totalCoins = level;
  SaveManager::SaveGame();
}

bool IsMira() { return BackendManager::User() && !BackendManager::User()->IsAnonymous(); }
bool IsGuest() { return BackendManager::User() && BackendManager::User()->IsAnonymous(); }

// Takes the account's game over, as the way home from the title does.
void SettleRecord() {
  // Static, because the answer may come after PlayUntil has given up and this function has
  // returned. It is reset for each call.
  static bool hasAnswered;
  hasAnswered = false;
  BackendManager::FetchPlayerDataFromServer({[](PlayerParts copy, Failure failure) {
    if (!failure) CloudGame::Settle(copy, false);
    hasAnswered = true;
  }});
  PlayUntil([] { return hasAnswered && AccountRecord::IsOfUser(); });
}

void SignInAsMira(AccountFlow& flow) {
  flow.Login(AuthType::Google, {});
  PlayUntil([] { return World::FindByName("Mira") != nullptr; });
  World::FindByName("Mira")->Get<Button>()->Click();
  // The guest plays on until the account's game is there, and agrees to lose this one.
  const int level = SaveManager::publicData().currentLevelPlayed;
  PlayUntil([level] {
    // Read before SetGame, so the guest's level is no longer written once the account's game is in
    // place. Until then each check saves again, which puts writes into the middle of the sign-in.
    const bool isDone = IsMira() && AccountRecord::IsOfUser();
    if (!isDone) SetGame(level);
    if (WInfo* question = World::Find<WInfo>()) question->OnButtonClick("pos");
    return isDone;
  });
}

// A guest with 3 levels signs in to an account with 30, and out again, over and over.
int SignInAndOut(const std::string& folder, const std::string& address) {
  StartGame(folder, address);
  AccountFlow& flow = *SceneObject::Make("Flow")->Add<AccountFlow>();
  for (;;) {
    PlayUntil([] { return BackendManager::User() != nullptr; });
    // A kill may have left this device signed in, or with a record that isn't the user's yet. So
    // the loop takes up the state it finds: it signs in just as a guest, and fetches the account's
    // game where that is still to be done.
    if (IsGuest()) {
      SetGame(3);
      SignInAsMira(flow);
    }
    if (!AccountRecord::IsOfUser()) SettleRecord();
    flow.LogOut([](bool isInCloud) {
      if (isInCloud) WSettings::ResetGame();
    });
    PlayUntil(&IsGuest);
  }
}

int MakeMira(const std::string& folder, const std::string& address) {
  StartGame(folder, address);
  PlayUntil(&IsGuest);
  SetGame(30);
  SignInAsMira(*SceneObject::Make("Flow")->Add<AccountFlow>());
  return PlayUntil(&HeldWrites::IsEmpty) ? 0 : 1;
}

// 0 when the account still has its game, and this device gets it.
int CheckMira(const std::string& folder, const std::string& address) {
  StartGame(folder, address);
  PlayUntil([] { return BackendManager::User() != nullptr; });
  Game::Frames(1);  // the cloud may know that the player has signed out
  if (IsGuest()) SignInAsMira(*SceneObject::Make("Flow")->Add<AccountFlow>());
  SettleRecord();
  const PlayerData& player = SaveManager::playerData();
  // Both the game and the cloud have to hold 30. A 3 in either would be the guest's game written
  // over the account's.
  const auto isRight = [&player] {
    return IsMira() && player.publicData.currentLevelPlayed == 30 && player.privateData.totalCoins == 30 &&
           CloudGame::Read("users/$uid/public/b") == 30 && CloudGame::Read("users/$uid/private/e") == 30;
  };
  for (int left = 40; left > 0 && !isRight(); --left) Game::Frames(0.1f);
  return isRight() ? 0 : 1;
}

}  // namespace

TEST_CASE("Kills while a player signs in and out cost the account nothing") {
  CloudProcess cloud;
  const Folder firstFolder, gameFolder;
  std::filesystem::create_directories(firstFolder.path);
  std::filesystem::create_directories(gameFolder.path);
  int result = 1;
  waitpid(Begin([&] { return MakeMira(firstFolder.path, cloud.Address()); }), &result, 0);
  REQUIRE(result == 0);

  std::minstd_rand random(7);
  const char* wanted = std::getenv("KILLS");
  for (int left = wanted ? std::atoi(wanted) : 12; left > 0; --left) {
    const pid_t game = Begin([&] { return SignInAndOut(gameFolder.path, cloud.Address()); });
    usleep(50'000 + random() % 500'000);
    CHECK(waitpid(game, nullptr, WNOHANG) == 0);
    End(game);
  }
  waitpid(Begin([&] { return CheckMira(gameFolder.path, cloud.Address()); }), &result, 0);
  CHECK(result == 0);
}

// --- Kills aimed at the moment after a tap

namespace {

int Bought() { return static_cast<int>(SaveManager::privateData().purchasedIAPs.size()); }

// What a tap can change, as text. Gems and points count without those of the purchases.
std::string Wealth() {
  const PrivateData& data = SaveManager::privateData();
  // A purchase still owed counts with its points but not with its gems. With one bought and given,
  // 160 * (1 - 0) gems are taken off; with one bought and owed, 160 * (1 - 1) = 0. So a purchase
  // leaves the text as it was, unless a part of it is missing.
  const int owed = static_cast<int>(data.unconsumedIAP.size());
  return Json::Write(data.totalCoins) + " coins, " + Json::Write(data.totalGems - 160 * (Bought() - owed)) + " gems, " +
         Json::Write(data.totalPoints - 15 * Bought()) + " points, furniture " +
         Json::Write(data.decorItemBought.at(0)) + " in use " + Json::Write(data.decorItemLevel.at(0));
}

// Plain arrays, since a std::string would keep its text on the heap of one process, where the
// others can't read it. A text of up to 1999 characters fits.
struct Told {
  char before[2000], after[2000];
  int bought;  // before
  bool isPaid;
};
Told* Tell() {
  static Told* const shared = Share<Told>();
  return shared;
}

// Ends this process some time from now, or never.
void KillIn(int microseconds) {
  if (microseconds < 0) return;
  // The kill comes from a thread beside the game, so it can strike inside the tap and not just
  // between frames.
  std::thread([microseconds] {
    usleep(static_cast<useconds_t>(microseconds));
    kill(getpid(), SIGKILL);
  }).detach();
}

void PlayOn(float seconds) {
  // For 0.1 seconds these are 50 frames with a sleep of 2 milliseconds each, so the process
  // outlasts the latest kill, which comes less than 40 milliseconds after the tap begins.
  for (int left = static_cast<int>(seconds * 500); left > 0; --left) {
    Engine::Frame(0.002f, false);
    usleep(2000);
  }
}

void BuyGems() {
  class Card final : public Component, public IBlockClick {};
  Card* card = SceneObject::Make("Card")->Add<Card>();
  Purchases().BuyIAP("s_gems", card, {card, [](const ShopDataRow& row) {
                                        // Noted before the purchase is given. A kill between the
                                        // two lines then counts as paid, and the purchase has to
                                        // turn up at the next start.
                                        Tell()->isPaid = true;
                                        Purchases().GivePurchase(row);
                                      }});
  World::Find<TestPurchaseDialog>()->Buy();
}

void BuySofa() {
  DecorShopManager* shop = DecorSceneController::Find()->decorShopManager;
  shop->OnDecorShopItemClick(0);
  shop->SelectDecor(0, 1);
  shop->OnButtonClick("confirm");
}

// Scenes are read beside the game.
void GoHome() {
  const auto hasLoaded = [] { return !Core::Instance()->isLoadingScene; };
  ::StartGame();
  Game::Frames(0.5f);
  PlayUntil(hasLoaded);
  Core::Instance()->LoadScene(SceneID::DecorScene);
  PlayUntil(hasLoaded);
  Game::Frames(3);
}

// The player has the same each time; then one tap, and the end.
int TapOnce(const std::string& folder, const std::string& address, void (*tap)(), bool isLinked, int end) {
  StartGame(folder, address);
  PlayUntil([] { return BackendManager::User() != nullptr; });
  if (isLinked && IsGuest()) SignInAsMira(*SceneObject::Make("Flow")->Add<AccountFlow>());
  if (isLinked && !AccountRecord::IsOfUser()) SettleRecord();
  PlayerData& player = SaveManager::playerData();
  player.privateData.dialogueShowed.assign(200, true);
  player.publicData.currentLevelPlayed = 12;
  player.privateData.totalCoins = 5000;
  player.privateData.decorItemBought[0].assign(player.privateData.decorItemBought[0].size(), 0);
  player.privateData.decorItemLevel[0].assign(player.privateData.decorItemLevel[0].size(), -1);
  SaveManager::SaveGame();
  if (tap == &BuySofa) {
    GoHome();
  }
  Game::Frames(0.3f);
  std::strcpy(Tell()->before, Wealth().c_str());
  Tell()->bought = Bought();
  // The time to the kill starts here, after the slow start of the game, so it is counted from the
  // tap.
  KillIn(end);
  tap();
  PlayOn(0.1f);
  std::strcpy(Tell()->after, Wealth().c_str());
  return 0;
}

// What the player has on a device that is started now. What is still owed is given, as at home. Another device may not
// have heard yet of what was paid.
int Look(const std::string& folder, const std::string& address, bool isLinked, bool isOther) {
  StartGame(folder, address);
  PlayUntil([] { return BackendManager::User() != nullptr; });
  if (isLinked && IsGuest()) SignInAsMira(*SceneObject::Make("Flow")->Add<AccountFlow>());
  SettleRecord();
  PlayUntil(&HeldWrites::IsEmpty);
  for (const std::string& id : Purchases().Owed()) Purchases().GivePurchase(*ShopData::Find(id));
  const std::string wealth = Wealth();
  const int bought = Bought() - Tell()->bought;
  // The wealth has to match one of two states, with nothing in between. A purchase may count once
  // at most. If it was paid it has to be there, so bought is 1, while on another device 0 is right
  // too.
  const bool isRight =
      (wealth == Tell()->before || wealth == Tell()->after) && bought <= 1 && bought >= (Tell()->isPaid && !isOther);
  if (!isRight)
    std::printf("%s, %d bought, paid %d\nwas %s\nor  %s\n", wealth.c_str(), bought, Tell()->isPaid, Tell()->before,
                Tell()->after);
  std::fflush(stdout);
  PlayUntil(&HeldWrites::IsEmpty);
  return isRight && IsSame() ? 0 : 1;
}

template <class Run>
int ResultOf(const Run& run) {
  int result = 1;
  waitpid(Begin(run), &result, 0);
  return result;
}

}  // namespace

TEST_CASE("Whoever taps and is cut off has all of it or nothing, on every device") {
  struct Case {
    std::string what;
    void (*tap)();
    bool isLinked;
  };
  const Case cases[]{{"a sofa", &BuySofa, false},
                     {"a sofa, with an account", &BuySofa, true},
                     {"gems", &BuyGems, false},
                     {"gems, with an account", &BuyGems, true}};
  const char* wanted = std::getenv("KILLS");
  const int kills = wanted ? std::atoi(wanted) / 5 : 6;
  for (const Case& row : cases) {
    CAPTURE(row.what);
    CloudProcess cloud;
    const Folder folder, other;
    std::filesystem::create_directories(folder.path);
    std::filesystem::create_directories(other.path);
    const auto tap = [&](int end) {
      return ResultOf([&] { return TapOnce(folder.path, cloud.Address(), row.tap, row.isLinked, end); });
    };
    REQUIRE(tap(-1) == 0);
    const std::string after = Tell()->after;
    for (int kill = 0; kill < kills; ++kill) {
      // With 6 kills these are 0, 6666, 13333, 20000, 26666 and 33333 microseconds.
      const int end = 40'000 * kill / kills;
      CAPTURE(end);
      Tell()->isPaid = false;
      tap(end);
      std::strcpy(Tell()->after, after.c_str());
      // The other device looks before the first one starts again, so it finds just what had
      // reached the cloud by the kill.
      if (row.isLinked) CHECK(ResultOf([&] { return Look(other.path, cloud.Address(), true, true); }) == 0);
      CHECK(ResultOf([&] { return Look(folder.path, cloud.Address(), row.isLinked, false); }) == 0);
    }
  }
}
