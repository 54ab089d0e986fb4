/*
 * Follows the counts and gifts of a brand from the player's consent to the upload, the local log
 * or the reward. Tavissa gathers looks and uses with Track and hands them over with SendData. A
 * hook on HttpClient delays, loses or answers requests and counts them. Frames must run between
 * the steps, as answers arrive only while the game goes on.
 */
#include <algorithm>

#include "CloudGame.h"
#include "backend/http/HttpClient.h"
#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/Preferences.h"
#include "foundation/Outside.h"
#include "services/GDPRUIController.h"
#include "services/ReportLog.h"
#include "services/brand/Tavissa.h"
#include "services/brand/WTavissaRewardPrompt.h"
#include "shell/Constants.h"
#include "shell/Feature.h"
#include "shell/title/StartGame.h"
#include "shell/windows/WindowManager.h"

TEST_CASE("Nothing is told to a brand before the player agreed, and no count is lost or told twice") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  // Static, so that the hook's lambda can reach them without capturing anything.
  static RunState<int> uploads, failures;
  *HttpClient::trouble = [](const HttpRequest& request) {
    const bool isUpload = request.address.ends_with("trackData");
    *uploads += isUpload;
    HttpClient::Trouble trouble{.delay = isUpload ? 0.3f : 0};
    // The tests before the decrement keep failures from falling below zero and from being used up
    // by requests that aren't uploads.
    trouble.isLost = isUpload && *failures > 0 && (*failures)-- > 0;
    return trouble;
  };
  Setup::Set("cloud.TavissaAPI", cloud.address + "/api/");
  Tavissa& brand = *Tavissa::Instance();
  // Noted before the consent and kept, though not sent; it is the look that is told later.
  brand.Track("rewards", "looks");
  brand.SendData();
  Game::Frames(1);
  CHECK(*uploads == 0);

  Preferences::SetInt(Constants::PP_PASSED_GDPR, 1);
  *failures = 1;
  brand.SendData();
  // A second call while the first upload is on its way starts no other, so one upload is counted.
  brand.SendData();
  Game::Frames(2);
  CHECK(*uploads == 1);
  // The upload was lost, so its look has to stay for the next attempt.
  CHECK(brand.Items()[0].looks == 1);
  brand.SendData();
  Game::Frames(0.1f);
  brand.Track("rewards", "looks");  // while the first is on its way
  Game::Frames(2);
  // Two looks were noted and one was told. An answer takes off only what its own upload held, or
  // the look made meanwhile would be lost.
  CHECK(brand.Items()[0].looks == 1);
  brand.SendData();
  Game::Frames(2);
  CHECK(brand.Items()[0].looks == 0);
  const int told = *uploads;
  // With nothing left to tell, no request is made.
  brand.SendData();
  Game::Frames(1);
  CHECK(*uploads == told);

  brand.Track("rewards", "uses");
  game.Restart();
  CHECK(Tavissa::Instance()->Items()[0].uses == 1);
}

TEST_CASE("A newcomer's counts begin with the consent, and end in this machine's log") {
  CloudFixture cloud;
  Game game;
  Setup::Set("cloud.address", cloud.address);
  Setup::Set("location.address", cloud.address + "/config");
  static RunState<int> uploads, lookups;
  *HttpClient::trouble = [](const HttpRequest& request) {
    const bool isLookup = request.address == Setup::Text("location.address") && request.timeOut == 10;
    *uploads += request.address.ends_with("trackData");
    *lookups += isLookup;
    return isLookup ? HttpClient::Trouble{.answer = R"({"city": "Lorvane"})"} : HttpClient::Trouble{};
  };
  StartGame();
  Game::Frames(1);
  CHECK(*lookups == 0);
  World::FindAll<GDPRUIController>().at(0)->Accept();
  Game::Frames(3);
  Tavissa& brand = *Tavissa::Instance();
  brand.Track("rewards", "looks");
  // A blank name isn't taken and the spaces around a real one are cut off, so "mia" is told. The
  // name set after the preference doesn't replace it.
  brand.SetUserID("  ");
  brand.SetUserID(" mia ");
  brand.SetTrackingPreference(0);
  brand.SetUserID("somebody else");
  Game::Frames(120);
  CHECK(*lookups == 3);
  REQUIRE(ReportLog::Count("brand", "trackData") == 1);
  const auto isOfBrand = [](const ReportLog::Report& report) { return report.service == "brand"; };
  ReportLog::Data told = std::ranges::find_if(ReportLog::All(), isOfBrand)->data;
  CHECK(told["uid"] == "mia");
  CHECK(told["location"] == R"({"city": "Lorvane"})");
  CHECK(told["itemData"].find(R"("looks":1)") != std::string::npos);
  // This test sets no address for the brand. The counts go to ReportLog instead, and are cleared
  // there as after an upload.
  CHECK(*uploads == 0);
  CHECK(brand.Items()[0].looks == 0);
}

TEST_CASE_FIXTURE(Game, "Players who agreed in an older game, which noted only their language, are counted, too") {
  Preferences::SetText(Constants::PP_LANGUAGE, "EN");
  StartGame();
  Frames(3);
  CHECK(World::FindAll<GDPRUIController>().empty());
  CHECK(Preferences::GetInt(Constants::PP_PASSED_GDPR) == 1);
}

TEST_CASE("A look at the day's page brings one gift, and the next day another") {
  CloudFixture cloud;
  CloudGame game(cloud.address);
  Game::Frames(1);
  SaveManager::publicData().currentLevelPlayed = 9;
  PrivateData& player = SaveManager::privateData();
  const double coins = player.totalCoins;
  const auto visit = [] { Feature::Tell(&Feature::Moments::onHomeVisit); };
  const auto look = [] {
    SceneObject* window = Windows().ShowWindow("Decor/WTavissaRewardPrompt");
    Game::Frames(0.1f);
    window->Get<WTavissaRewardPrompt>()->OnButtonClick("go");
    Game::Frames(1);
  };
  visit();
  look();
  // The second look on the same day opens the page but adds no coins.
  look();
  CHECK(player.totalCoins == coins + 250);
  CHECK(Device::LastLink() == cloud.address + "/api/page");
  // Another visit on the same day offers no new link; a visit on a later date does.
  visit();
  CHECK(player.tavissaClickThroughLinks.empty());
  outside->now = [] { return Clock::UtcNow().AddDays(2); };
  visit();
  look();
  CHECK(player.tavissaRewardIdx == 2);
}
