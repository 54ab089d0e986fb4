/*
 * Runs the game on copies of data folders left by older versions and checks that the player's
 * belongings arrive in memory and in the cloud. The fixture copies a folder, starts the engine on
 * the copy and stops it again, while two helpers compare the loaded data with known values. Where
 * a test takes files away, it does so between the copying and Start, so that the game has to get
 * the lost part back through a fetch.
 */
#include <algorithm>
#include <filesystem>
#include <optional>

#include "CloudGame.h"
#include "backend/auth/BackendAuthManager.h"
#include "backend/cloud/BackendManager.h"
#include "economy/currencies/GemsManager.h"
#include "engine/Clock.h"
#include "foundation/FreeDecorSaveData.h"
#include "shell/account/AccountRecord.h"
#include "social/friends/FriendsManager.h"
#include "social/inbox/MailManager.h"
#include "social/teams/TeamManager.h"
#include "social/tournaments/TournamentData.h"
#include "social/tournaments/TournamentManager.h"

static const std::string oldGames = Files::Assets() + "/../tests/old-game";

// A device with the files of a player who had the game's first version: level 11 had begun, one sofa was bought, and
// a bundle of the shop.
struct OldGame {
  // Called without options, copy takes the files that lie directly in the folder and skips its
  // subfolders, so the versions kept in folders beside these files don't come along. Working on a
  // copy leaves the originals as they were for the next test.
  explicit OldGame(const std::string& files = oldGames) { std::filesystem::copy(files, folder.path); }
  ~OldGame() {
    CHECK(World::Faults() == 0);
    // This runs before the member folder is destroyed, so the engine stops while its data folder
    // still exists.
    Engine::Stop();
  }
  // The clock is set once the engine runs but before Core initialises, so that Init already sees
  // the given day. Without a day the clock is left alone.
  void Start(std::optional<DateTime> now = {}) const {
    Engine::Start({.dataFolder = folder.path});
    if (now) Clock::SetUtcNow(*now);
    Setup::Set("cloud.address", "own");
    Setup::Set("teams", "on");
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
  Gems().Add(5);
  Game::Frames(0.3f);
  // The 200 gems of the old save and the 5 new ones make 205. A save that had begun anew would
  // send another sum.
  CHECK(CloudGame::Remote()["private"]["f"] == 205);
}

TEST_CASE_FIXTURE(OldGame, "A cloud's folder of the first version gives a lost save back") {
  // With the save gone, the values can come back just through the fetch below. Should its callback
  // not run, its checks are skipped, but CheckRecord still notices the missing data.
  std::filesystem::remove(folder.path + "/playerData.sav");
  Start();
  BackendManager::FetchPlayerDataFromServer({[](PlayerParts copy, Failure failure) {
    REQUIRE_FALSE(failure);
    CHECK_FALSE(CloudGame::Settle(copy, false));
  }});
  Game::Frames(0.3f);
  CheckRecord();
}

// What the journey old-game.txt leaves.
static void CheckAllOfIt() {
  const PlayerData& player = SaveManager::playerData();
  CHECK(player.publicData.playerName == "Robin");
  CHECK(player.publicData.currentLevelPlayed == 59);
  CHECK(player.privateData.totalCoins == 112);
  CHECK(player.privateData.totalGems == 300);
  const auto pieces = [&](std::size_t room) {
    return std::ranges::count_if(player.privateData.decorItemBought.at(room), [](int looks) { return looks > 1; });
  };
  CHECK(pieces(0) == 17);
  CHECK(pieces(1) == 3);
  const auto& own = player.privateData.freeDecorSaveDatas;
  CHECK(own.size() == 4);
  CHECK(std::ranges::count_if(own, &FreeDecorSaveData::hasPlaced) == 1);

  Friends().Init({});
  OurTeam().Init({});
  Tournaments().Init({});
  Game::Frames(0.5f);
  CHECK(Friends().Count() == 3);
  CHECK(player.socialData.adminMails.size() == 3);
  CHECK(player.socialData.userMails.size() >= 2);  // later neighbours ask for hearts
  CHECK(OurTeam().MyTeamInfo().name == "Teekesselchen");
  // The same tournament has to be found when the clock stands 365 days later.
  const auto tournament = Tournaments().GetTournamentData("mini_tournament_20260302");
  REQUIRE(tournament);
  tournament->LoadMyProgressInThisTournament(false);
  Game::Frames(0.3f);
  CHECK(tournament->HasRoom());
}

TEST_CASE("An account of an older version keeps all it had, at once and a year later, here and on a new device") {
  for (const auto& version : std::filesystem::directory_iterator(oldGames)) {
    if (!version.is_directory()) continue;
    for (const int days : {0, 365})
      for (const bool isNewDevice : {false, true}) {
        CAPTURE(version.path());
        CAPTURE(days);
        CAPTURE(isNewDevice);
        const OldGame game(version.path());
        // The new device keeps nothing but the cloud's file. The sign-in is gone with the rest, so
        // the user is anonymous until the account is linked, and linking has to come before the
        // fetch.
        if (isNewDevice)
          for (const auto& file : std::filesystem::directory_iterator(game.folder.path))
            if (file.path().filename() != "cloud.db") std::filesystem::remove(file);
        game.Start(DateTime(2026, 3, 2, 10).AddDays(days));
        CHECK(BackendManager::User()->IsAnonymous() == isNewDevice);
        if (isNewDevice) {
          BackendManager::Instance()->Auth->LinkWithCredential(Credential{"google", "Mira"});
          Game::Frames(0.3f);
          BackendManager::FetchPlayerDataFromServer({[](PlayerParts copy, Failure failure) {
            REQUIRE_FALSE(failure);
            CloudGame::Settle(copy, false);
          }});
          Game::Frames(0.3f);
        }
        CheckAllOfIt();
        Gems().Add(5);
        Game::Frames(0.3f);
        CHECK(CloudGame::Remote()["private"]["f"] == 305);
      }
  }
}
