/*
 * Tests that a prize is paid exactly once, whatever happens to the network, the device or the save
 * file. Tap asks the cloud to set a mark for the player and the prize; the payer given to gems
 * adds the gem and saves when the claim has succeeded. As each prize is worth one gem, the count
 * of gems tells how many were paid. Devices share one cloud, and are opened and closed in turn,
 * since the game's state is global.
 */
#include <cstdlib>
#include <filesystem>
#include <random>

#include "CloudGame.h"
#include "Device.h"
#include "backend/cloud/Claims.h"
#include "cloud/Claim.h"
#include "shell/windows/WSettings.h"

namespace {

// Each prize is a gem.
const Claim mark("dreamVazaFeed/test/claims/*/$uid", Claim::SetsTrue);
// Has the details "1" from Tap, so the sum rises by one for each payment. It saves at once, so the
// gem is in the record with the claim that brought it.
const Claims gems("test gem", [](const std::string& details, const std::string&) {
  SaveManager::privateData().totalGems += std::atoi(details.c_str());
  SaveManager::SaveGame();
});

int GemCount() { return SaveManager::privateData().totalGems; }

// The path has to match the pattern of mark: the prize stands for the star, the player's id for
// $uid.
void Tap(int prize, Callback<Failure> onPaid = {}) {
  gems.Take({.mark = "dreamVazaFeed/test/claims/p" + std::to_string(prize) + "/" + BackendManager::User()->UserId,
             .details = "1"},
            std::move(onPaid));
}

}  // namespace

TEST_CASE("Each prize comes once, whatever is tapped twice, lost, killed or claimed on two devices") {
  // SEQUENCES sets how many random sequences are played; without it there are six. The seed is the
  // only source of chance, so a failing sequence can be played again by its number.
  const char* wanted = std::getenv("SEQUENCES");
  for (int seed = 1; seed <= (wanted ? std::atoi(wanted) : 6); ++seed) {
    CAPTURE(seed);
    std::minstd_rand random(static_cast<unsigned>(seed));
    const auto chance = [&](unsigned percent) { return random() % 100 < percent; };
    CloudFixture cloud;
    Device devices[]{Device(cloud.address), Device(cloud.address)};
    // A set, as a prize tapped several times or on both devices still counts as one gem.
    std::set<int> tapped;
    for (int visit = 0; visit < 8; ++visit) {
      Device& device = devices[random() % 2];
      device.Open();
      Device::SpoilNetwork(chance);
      for (int taps = 3; taps > 0; --taps) {
        const int prize = static_cast<int>(random() % 12);
        Tap(prize);
        if (chance(40)) Tap(prize);
        tapped.insert(prize);
        if (chance(70)) Game::Frames(static_cast<float>(random() % 10) / 20);
      }
      device.Close(chance(50));
    }
    // At rest, on each device in turn, all prizes are there. One whose request never came is tapped again.
    for (int turn = 0; turn < 6; ++turn) {
      Device& device = devices[turn % 2];
      device.Open();
      Game::Frames(1);
      for (const int prize : tapped) Tap(prize);
      Game::Frames(1);
      // The first four turns give each device two quiet visits to catch up; the last two check one
      // device each.
      if (turn > 3) CHECK(GemCount() == static_cast<int>(tapped.size()));
      device.Close(false);
    }
  }
}

TEST_CASE("A device that comes back after another one took many prizes isn't paid again") {
  CloudFixture cloud;
  Device phone(cloud.address), tablet(cloud.address);
  int taken = 0;
  const auto take = [&](int count) {
    for (; count > 0; --count) {
      Tap(taken++);
      Game::Frames(0.05f);
    }
    Game::Frames(1);
  };
  phone.Open();
  take(40);
  phone.Close(false);
  tablet.Open();
  // The phone knows prizes 0 to 39 and the tablet goes on to 149. Both must end with 150 gems,
  // also the phone, which has missed the last 110.
  take(110);
  tablet.Close(false);
  for (Device* device : {&phone, &tablet}) {
    device->Open();
    Game::Frames(2);
    CHECK(GemCount() == taken);
    device->Close(false);
  }
}

TEST_CASE("A prize whose answer was lost comes by itself while the game goes on") {
  CloudFixture cloud;
  Device phone(cloud.address);
  phone.Open();
  *HttpClient::trouble = [](const HttpRequest& request) {
    // The request itself reaches the cloud. The prize is marked as taken there, while the game
    // doesn't know it and hasn't paid.
    return HttpClient::Trouble{.answerIsLost = request.address.ends_with("/Claim")};
  };
  Tap(1);
  Game::Frames(1);
  CHECK(GemCount() == 0);
  *HttpClient::trouble = nullptr;
  Game::Frames(30);
  CHECK(GemCount() == 1);
  // Its window may still be open.
  static RunState<std::string> told;
  // A tap on a prize already paid has to end without a failure, and without another gem.
  Tap(1, {[](const Failure& failure) { *told = failure ? failure.messages.front() : "it's paid"; }});
  Game::Frames(1);
  CHECK(*told == "it's paid");
  CHECK(GemCount() == 1);
  phone.Close(false);
}

TEST_CASE("A prize that was noted in a backup and paid after that isn't paid again") {
  CloudFixture cloud;
  Device phone(cloud.address);
  phone.Open();
  *HttpClient::trouble = [](const HttpRequest& request) {
    return HttpClient::Trouble{.answerIsLost = request.address.find("Claim") != std::string::npos};
  };
  Tap(1);
  Game::Frames(0.5f);
  // This save holds the claim still open, while the cloud has the mark already. Restored after the
  // payment, it would ask for the same prize once more.
  const std::string old = phone.Save();
  *HttpClient::trouble = nullptr;
  Claims::AskAgain();
  Game::Frames(2);
  CHECK(GemCount() == 1);
  ++SaveManager::publicData().currentLevelPlayed;
  SaveManager::SaveGame();
  phone.Close(false);
  phone.Restore(old);
  phone.Open();
  Game::Frames(2);
  CHECK(GemCount() == 1);
  phone.Close(false);
}

TEST_CASE("A prize stays, also when its device was signed out and another one's game goes on") {
  CloudFixture cloud;
  Device phone(cloud.address), pc(cloud.address);
  pc.Open();
  pc.Close(false);
  phone.Open();
  Tap(1);
  Game::Frames(0.2f);
  // An account has room for a few devices only.
  AccountClient& client = *BackendManager::Instance()->Auth->Client();
  // The cloud keeps a limited number of sign-ins for an account. These twelve push out the phone's
  // own, so the phone can't send its record any more.
  for (int devices = 0; devices < 12; ++devices) client.SignIn({"google", "Mira"}, {});
  Game::Frames(1);
  phone.Close(false);
  cloud.Stop();
  pc.Open();
  // Played while the cloud is stopped, so the pc has a game that went on without knowing of the
  // prize.
  ++SaveManager::publicData().currentLevelPlayed;
  SaveManager::SaveGame();
  Game::Frames(0.2f);
  pc.Close(false);
  cloud.Restart();
  for (Device* device : {&phone, &pc, &phone}) {
    device->Open();
    Game::Frames(1);
    // The comparison gives 1 for the phone and 0 for the pc. The signed-out phone keeps its own
    // gem on both visits, though the pc's game was opened between them.
    CHECK(GemCount() == (device == &phone));
    device->Close(false);
  }
}

TEST_CASE("A prize that comes while the player logs out waits for the account's record") {
  CloudFixture cloud;
  Device phone(cloud.address);
  phone.Open();
  Tap(1);
  Game::Frames(0.5f);
  *HttpClient::trouble = [](const HttpRequest& request) {
    // The answer to the second claim comes after 0.3 seconds, so the log-out falls in between.
    return HttpClient::Trouble{.delay = request.address.find("Claim") != std::string::npos ? 0.3f : 0};
  };
  Tap(2);
  Game::Frames(0.1f);
  // The new player can't be saved, so the session doesn't end.
  SaveFile::Finish();
  const std::string obstacle = Files::Data() + "/playerData.sav.next.new";
  // A directory that isn't empty stands where the file would be written, so the write fails.
  std::filesystem::create_directories(obstacle + "/in the way");
  WSettings::ResetGame();
  Game::Frames(1);
  // The delayed answer has arrived by now. Its gem must not go to the new player, who is the one
  // in memory; it is there when the account's record is opened again.
  CHECK(GemCount() == 0);
  std::filesystem::remove_all(obstacle);
  *HttpClient::trouble = nullptr;
  phone.Close(false);
  phone.Open();
  Game::Frames(1);
  CHECK(GemCount() == 2);
  phone.Close(false);
}
