#include <filesystem>

#include "CloudGame.h"
#include "backend/cloud/BackendManager.h"
#include "economy/currencies/GemsManager.h"
#include "shell/account/AccountRecord.h"

// A device with the files of a player who had the game's first version: level 11 had begun, one sofa was bought, and
// a bundle of the shop.
struct OldGame {
  OldGame() { std::filesystem::copy(Files::Assets() + "/../tests/old-game", folder.path); }
  ~OldGame() {
    CHECK(World::Faults() == 0);
    Engine::Stop();
  }
  void Start() const {
    Engine::Start({.dataFolder = folder.path});
    Setup::Set("cloud.address", "own");
    Core::Instance()->Init();
    Game::Frames(0.3f);
  }

  const Folder folder;
};

static void CheckRecord() {
  const PlayerData& player = SaveManager::playerData();
  CHECK(player.publicData.playerName == "Robin");
  CHECK(player.publicData.currentLevelPlayed == 10);
  CHECK(player.privateData.totalCoins == 405);
  CHECK(player.privateData.totalGems == 200);
  CHECK(player.privateData.decorItemBought.at(0).at(2) == 8);
  CHECK(player.privateData.currentAmulet.at(0) == 12);
}

TEST_CASE_FIXTURE(OldGame, "What a player had in the game's first version is there, and goes on into the cloud") {
  Start();
  CheckRecord();
  Core::Instance()->gemsManager->Add(5);
  Game::Frames(0.3f);
  CHECK(CloudGame::Remote()["private"]["f"] == 205);
}

TEST_CASE_FIXTURE(OldGame, "A cloud's folder of the first version gives a lost save back") {
  std::filesystem::remove(folder.path + "/playerData.sav");
  Start();
  BackendManager::FetchPlayerDataFromServer({[](PlayerParts copy, Failure failure) {
    REQUIRE_FALSE(failure);
    CHECK_FALSE(AccountRecord::Settle(copy, false));
  }});
  Game::Frames(0.3f);
  CheckRecord();
}
