#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>
#include <random>

#include "CloudGame.h"
#include "backend/cloud/HeldWrites.h"
#include "engine/Log.h"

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
