#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <random>

#include "CloudGame.h"
#include "backend/auth/BackendAuthManager.h"
#include "backend/cloud/HeldWrites.h"
#include "engine/Button.h"
#include "engine/Log.h"
#include "engine/World.h"
#include "shell/account/AccountFlow.h"
#include "shell/account/AccountRecord.h"
#include "shell/windows/WSettings.h"

namespace {

// Runs in a process of its own, which ends by a kill if it doesn't end by itself.
template <class Run>
pid_t Begin(const Run& run) {
  const pid_t process = fork();
  if (process != 0) return process;
  Log::SetPrinted(Log::Level::Error);
  _exit(run());
}

int ServeCloud(const std::string& folder, int port) {
  std::string error;
  for (;;) {
    const auto server = CloudServer::Start({.folder = folder, .seeds = Files::Assets() + "/cloud/seeds.json"},
                                           "127.0.0.1", port, error);
    while (server) pause();
    usleep(1000);  // the port is still taken by the one before
  }
}

void StartGame(const std::string& folder, const std::string& address) {
  Engine::Start({.dataFolder = folder});
  Setup::Set("cloud.address", address);
  Core::Instance()->Init();
}

// Changes something in every frame, as features do: the record first, then a save, then the cloud.
int Play(const std::string& folder, const std::string& address, unsigned seed) {
  StartGame(folder, address);
  std::minstd_rand random(seed);
  PlayerData& player = SaveManager::playerData();
  PrivateData& data = player.privateData;
  player.publicData.currentLevelPlayed = 5;  // else a start resets the coins
  BackendManager::UpdatePlayerData({&player.publicData.currentLevelPlayed});
  for (;;) {
    Engine::Frame(0.002f, false);
    usleep(2000);
    const int value = static_cast<int>(random() % 1000);
    data.currentAmulet[random() % data.currentAmulet.size()] = value;
    data.totalGems = value;
    data.totalCoins = value;
    SaveManager::SaveGame();
    BackendManager::UpdatePlayerData({&data.totalGems, &data.totalCoins});
    BackendManager::UpdatePlayerDataRaw({&data.currentAmulet});
  }
}

// Starts the game once more and lets it come to rest. 0 when the cloud's record is the game's.
int Compare(const std::string& folder, const std::string& address) {
  StartGame(folder, address);
  for (int i = 0; i < 100 && (i < 10 || !HeldWrites::IsEmpty()); ++i) Game::Frames(0.1f);
  const nlohmann::json local = CloudGame::Local(), remote = CloudGame::Remote();
  if (local != remote) std::printf("%s\n", nlohmann::json::diff(local, remote).dump().c_str());
  std::fflush(stdout);
  return HeldWrites::IsEmpty() && local == remote ? 0 : 1;
}

}  // namespace

TEST_CASE("The cloud's record equals the game's after kills of both at any moment") {
  const Folder cloudFolder, gameFolder;
  std::filesystem::create_directories(cloudFolder.path);
  std::filesystem::create_directories(gameFolder.path);
  const int port = 20000 + getpid() % 20000;
  const std::string address = "http://127.0.0.1:" + std::to_string(port);
  const auto serve = [&] { return ServeCloud(cloudFolder.path, port); };
  std::minstd_rand random(7);

  const char* wanted = std::getenv("KILLS");  // many more in the long tests
  pid_t cloud = Begin(serve);
  for (int left = wanted ? std::atoi(wanted) : 12; left > 0; --left) {
    const pid_t game = Begin([&] { return Play(gameFolder.path, address, random()); });
    usleep(50'000 + random() % 150'000);
    if (random() % 3 == 0) {
      kill(cloud, SIGKILL);
      waitpid(cloud, nullptr, 0);
      cloud = Begin(serve);
      usleep(random() % 50'000);
    }
    CHECK(waitpid(game, nullptr, WNOHANG) == 0);  // it runs until it's killed
    kill(game, SIGKILL);
    waitpid(game, nullptr, 0);
  }
  int result = 1;
  waitpid(Begin([&] { return Compare(gameFolder.path, address); }), &result, 0);
  CHECK(result == 0);
  kill(cloud, SIGKILL);
  waitpid(cloud, nullptr, 0);
}

namespace {

void SetGame(int level) {
  PlayerData& player = SaveManager::playerData();
  player.publicData.currentLevelPlayed = level;
  player.privateData.totalCoins = level;
  SaveManager::SaveGame();
  BackendManager::UpdatePlayerData({&player.publicData.currentLevelPlayed, &player.privateData.totalCoins});
}

// Until the condition holds. Time passes faster than on a clock.
template <class Condition>
bool PlayUntil(const Condition& condition) {
  for (int left = 2000; left > 0 && !condition(); --left) {
    Engine::Frame(0.01f, false);
    usleep(500);
  }
  return condition();
}

bool IsMira() { return BackendManager::User() && !BackendManager::User()->IsAnonymous(); }
bool IsGuest() { return BackendManager::User() && BackendManager::User()->IsAnonymous(); }

// Takes the account's game over, as the way home from the title does.
void SettleRecord() {
  BackendManager::FetchPlayerDataFromServer({[](BackendManager::PlayerParts copy, Failure failure) {
    if (!failure) AccountRecord::Settle(copy, false);
  }});
  PlayUntil(&AccountRecord::IsOfUser);
}

void SignInAsMira(AccountFlow& flow) {
  flow.Login(AuthType::Google, {});
  PlayUntil([] { return World::FindByName("Mira") != nullptr; });
  World::FindByName("Mira")->Get<Button>()->Click();
  // The guest plays on until the account's game is there.
  const int level = SaveManager::playerData().publicData.currentLevelPlayed;
  PlayUntil([level] {
    const bool isDone = IsMira() && AccountRecord::IsOfUser();
    if (!isDone) SetGame(level);
    return isDone;
  });
}

// A guest with 3 levels signs in to an account with 30, and out again, over and over.
int SignInAndOut(const std::string& folder, const std::string& address) {
  StartGame(folder, address);
  AccountFlow& flow = *SceneObject::Make("Flow")->Add<AccountFlow>();
  for (;;) {
    PlayUntil([] { return BackendManager::User() != nullptr; });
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
  if (IsGuest()) SignInAsMira(*SceneObject::Make("Flow")->Add<AccountFlow>());
  SettleRecord();
  const PlayerData& player = SaveManager::playerData();
  const bool isHere = player.publicData.currentLevelPlayed == 30 && player.privateData.totalCoins == 30;
  const bool isThere = CloudGame::Read("users/$uid/public/b") == 30 && CloudGame::Read("users/$uid/private/e") == 30;
  return isHere && isThere ? 0 : 1;
}

}  // namespace

TEST_CASE("Kills while a player signs in and out cost the account nothing") {
  CloudFixture cloud;
  const Folder firstFolder, gameFolder;
  std::filesystem::create_directories(firstFolder.path);
  std::filesystem::create_directories(gameFolder.path);
  int result = 1;
  waitpid(Begin([&] { return MakeMira(firstFolder.path, cloud.address); }), &result, 0);
  REQUIRE(result == 0);

  std::minstd_rand random(7);
  const char* wanted = std::getenv("KILLS");
  for (int left = wanted ? std::atoi(wanted) : 12; left > 0; --left) {
    const pid_t game = Begin([&] { return SignInAndOut(gameFolder.path, cloud.address); });
    usleep(50'000 + random() % 500'000);
    CHECK(waitpid(game, nullptr, WNOHANG) == 0);
    kill(game, SIGKILL);
    waitpid(game, nullptr, 0);
  }
  waitpid(Begin([&] { return CheckMira(gameFolder.path, cloud.address); }), &result, 0);
  CHECK(result == 0);
}
