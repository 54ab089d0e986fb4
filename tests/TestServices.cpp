/*
 * Checks what the game exchanges with outside services: ads and their rewards, reports, the
 * loyalty programme, attribution and the legal pages. Fixture starts the Core, gives consent and
 * lets half a second pass, so that an ad is loaded; tests that need another order use the plain
 * Game. Ads are played by running frames and closing the placeholder, and results are read from
 * the player's record. What was reported is read from ReportLog, which keeps the reports by
 * service and name, so a test compares counts or looks at the last entry.
 */
#include "GameFixture.h"
#include "LogLines.h"
#include "backend/cloud/BackendManager.h"
#include "board/levels/LevelData.h"
#include "economy/currencies/CoinsManager.h"
#include "economy/currencies/GemsManager.h"
#include "engine/Device.h"
#include "engine/Json.h"
#include "engine/Setup.h"
#include "engine/Templates.h"
#include "engine/Tween.h"
#include "events/leveloftheday/LevelOfTheDay.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/AdMediation.h"
#include "services/AdPlaceholder.h"
#include "services/AttributionObjectScript.h"
#include "services/GDPRUIController.h"
#include "services/LoyaltyFunctions.h"
#include "services/ReportLog.h"
#include "services/WrapperClass.h"
#include "services/ZelmorAnalytics.h"
#include "services/opinions/WLevelFeedback.h"
#include "shell/AudioManager.h"
#include "shell/Core.h"
#include "shell/Settings.h"
#include "shell/language/LocalizationTable.h"
#include "shell/windows/WindowManager.h"

namespace {

// The game has started, and ads are loaded.
struct Fixture : Game {
  Fixture() {
    Core::Instance()->Init();
    WrapperClass::SetConsent(true);
    Frames(0.5f);
  }

  static PlayerData& Player() { return SaveManager::playerData(); }
  static AdPlaceholder* Ad() {
    const auto ads = World::FindAll<AdPlaceholder>();
    return ads.empty() ? nullptr : ads.front();
  }
  // Offers an ad as a feature does, and counts what it pays.
  void Offer(AdsTarget target) {
    WrapperClass::SetOnRewardGranted({Core::Instance(), [this] { ++paid; }});
    WrapperClass::ShowAd(AdsID::Neutral, target);
  }

  int paid = 0;
};

}  // namespace

TEST_CASE_FIXTURE(Fixture, "an ad pays once, to who watched it to its end") {
  // A volume other than full, so that the check after the second ad shows that the old one is
  // restored and the sound isn't merely switched on.
  AudioManager::Instance()->SetBGMVolume(0.25f);  // as after a won level
  Offer(AdsTarget::StarBox);
  REQUIRE(Ad());
  // A button behind it asks for the next one, and the game stays silent.
  CHECK_FALSE(WrapperClass::IsAdReady(AdsID::Neutral));
  CHECK(AudioManager::Instance()->SoundVolume() == 0);
  CHECK(Core::Instance()->BlockInput());
  // Two seconds are too short for the film, 5.5 are enough. Closed early, it pays nothing, leaves
  // the star box's counter at index 5 alone and brings up WInfo.
  Frames(2);
  Ad()->Close();
  Frames(0.5f);
  CHECK(paid == 0);
  CHECK_FALSE(Core::Instance()->BlockInput());
  CHECK(Windows().IsWindowCurrentlyActive("WInfo"));
  CHECK(Player().privateData.limitAdsBonusCounter[5] == 0);

  Offer(AdsTarget::StarBox);
  REQUIRE(Ad());
  Frames(5.5f);
  CHECK(paid == 1);
  CHECK(AudioManager::Instance()->MusicVolume() == doctest::Approx(0.25f));
  CHECK(Player().privateData.limitAdsBonusCounter[5] == 1);
  Ad()->Close();
  Frames(0.5f);

  // Another place's ad doesn't pay the first one's reward again.
  WrapperClass::ShowAd(AdsID::Neutral, AdsTarget::None);
  Frames(5.5f);
  CHECK(paid == 1);
}

TEST_CASE_FIXTURE(Fixture, "who asks for an ad while the next one still loads doesn't wait for it in silence") {
  Offer(AdsTarget::StarBox);
  Ad()->Close();
  Offer(AdsTarget::StarBox);
  CHECK_FALSE(*WrapperClass::isWatchingAds);
  CHECK(AudioManager::Instance()->SoundVolume() == 1);
  // Half a second to load and 5.5 to play: an offer that had been kept waiting would have paid by
  // now.
  Frames(6);
  CHECK(paid == 0);
}

TEST_CASE_FIXTURE(Fixture, "each place has a number of ads a day") {
  Player().privateData.firstDayPlayed = DateTime(2020, 1, 1);
  int& spins = Player().privateData.limitAdsBonusCounter[1];
  spins = 9;
  Core::Instance()->organicPlayer = false;
  Player().publicData.roomUnlocked = {true, true};
  // Index 1 counts the wheel's ads. A player who isn't organic and has paid nothing may see 30 a
  // day, so 9 leave 21. With money spent the limit falls to 10, and the tenth ad uses it up.
  // Asking without a place meets no such limit.
  CHECK(WrapperClass::AdsAvailableCount(AdsTarget::SpinWheel) == 21);
  CHECK(WrapperClass::IsAdReady(AdsID::Neutral, AdsTarget::SpinWheel));
  Player().privateData.moneySpent = 5;
  spins = 10;
  CHECK_FALSE(WrapperClass::IsAdReady(AdsID::Neutral, AdsTarget::SpinWheel));
  CHECK_FALSE(WrapperClass::IsAdReady(AdsID::Neutral, AdsTarget::LoginBonus));
  CHECK(WrapperClass::IsAdReady(AdsID::Neutral));

  // Who found the game alone counts among those who pay for two weeks.
  Core::Instance()->organicPlayer = true;
  Player().privateData.moneySpent = 0;
  // Days since the first one, on either side of the two weeks: at 13.9 an organic player still has
  // the 10 of those who pay, from 14 on it's 30.
  for (const auto& [days, limit] : {std::pair(13.9, 10), {14., 30}}) {
    CAPTURE(days);
    Player().publicData.firstDayPlayed = outside->now().AddDays(-days);
    spins = 0;
    CHECK(WrapperClass::AdsAvailableCount(AdsTarget::SpinWheel) == limit);
  }
}

TEST_CASE_FIXTURE(Fixture,
                  "ads over the whole screen come from level 10, every three minutes, unless they were bought off") {
  outside->isServerTimeKnown = [] { return true; };
  DateTime now(2026, 3, 1, 12);
  outside->now = [&] { return now; };
  Core::Instance()->organicPlayer = true;
  // Moves the clock, asks for an ad and closes it if one came. Frames don't move this clock, so
  // the minutes passed in are the only ones that count between two ads. The half second at the end
  // lets the next ad load.
  const auto shows = [&](int level, double minutesLater) {
    Player().publicData.currentLevelPlayed = level;
    now = now.AddMinutes(minutesLater);
    WrapperClass::ShowAd(AdsID::Interstitial);
    const bool isShown = Ad() != nullptr;
    if (isShown) Ad()->Close();
    Frames(0.5f);
    return isShown;
  };
  CHECK_FALSE(shows(9, 0));
  CHECK(shows(10, 0));
  CHECK_FALSE(shows(10, 2.9));
  CHECK(shows(10, 0.1));
  CHECK(Player().privateData.totalAdsViewed == 2);
  // This pause ends a minute after the usual three do: at 3 minutes it still holds, at 4 the ad
  // comes, so the end date itself is no longer covered.
  Player().privateData.temporaryNoAdsEndDate = now.AddMinutes(4);
  CHECK_FALSE(shows(10, 3));
  CHECK(shows(10, 1));

  // A film that was watched for a reward starts the three minutes, too, and counts as none of these.
  now = now.AddMinutes(3);
  Offer(AdsTarget::LevelCompleteBonus);
  Frames(5.5f);
  Ad()->Close();
  Frames(0.5f);
  CHECK_FALSE(shows(10, 2.9));
  CHECK(Player().privateData.totalAdsViewed == 3);
  CHECK(shows(10, 0.1));
}

TEST_CASE_FIXTURE(Game, "an ad that can't be loaded is asked for again, later each time and in any scene") {
  // Has to precede the consent, after which loading begins; hence the plain Game, in which no ad
  // is loaded yet.
  Setup::Set("ads.ready", "off");
  Core::Instance()->Init();
  LogLines log(Log::Level::Info);
  WrapperClass::SetConsent(true);
  const auto failures = [&log] {
    return std::count_if(log.lines.begin(), log.lines.end(),
                         [](const std::string& line) { return line.find("Rewarded ad failed to load") != line.npos; });
  };
  int expected = 1;
  Frames(0.5f);
  CHECK(failures() == expected);
  // Each wait is twice the last, with 0.4 seconds to spare, and must bring exactly one more
  // failure. Killing the tweens outside of globalTweens shows that the next try survives a change
  // of scene.
  for (const float wait : {2, 4, 8}) {
    CAPTURE(wait);
    CHECK_FALSE(WrapperClass::IsAdReady(AdsID::Neutral));
    Tweens::KillAllBut(*Core::globalTweens, {});  // as a change of scene does
    Frames(wait + 0.4f);
    CHECK(failures() == ++expected);
  }
  Setup::Set("ads.ready", "on");
  // After 2, 4 and 8 seconds the next try is 16 away, so 17 reach it.
  Frames(17);
  CHECK(WrapperClass::IsAdReady(AdsID::Neutral));
}

TEST_CASE_FIXTURE(Fixture, "reports reach the services that should hear of them") {
  WrapperClass::LogEvent("Level Won", {{"af_level", "12"}});
  // The last argument keeps the report from the attribution service, while analytics still counts
  // it. With cheatActivate set, analytics hears nothing more either.
  WrapperClass::LogEvent("Level Won", {}, false);
  CHECK(ReportLog::Count("analytics", "Level Won") == 2);
  CHECK(ReportLog::Count("attribution", "Level Won") == 1);
  Settings::Get().cheatActivate = true;
  WrapperClass::LogEvent("Level Won");
  CHECK(ReportLog::Count("analytics", "Level Won") == 2);
}

TEST_CASE_FIXTURE(Fixture, "the backend hears whole numbers as numbers") {
  *BackendManager::IsInitialized = true;
  WrapperClass::LogEvent("Level Won", {{"Moves Left", "-12"}, {"Player ID", "007"}, {"Mode", "hard"}, {"Time", "1.5"}});
  // Keys become lower case with underscores. A plain whole number goes out bare, but 007 stays
  // text, since JSON allows no leading zeros, and so does 1.5.
  const ReportLog::Data expected{
      {"moves_left", "-12"}, {"player_id", R"("007")"}, {"mode", R"("hard")"}, {"time", R"("1.5")"}};
  CHECK(ReportLog::All().back().data == expected);
}

TEST_CASE_FIXTURE(
    Fixture,
    "whose balance was changed past the game never sends reports again, unless another record is the live one") {
  const auto isHeard = [] {
    const int before = ReportLog::Count("analytics", "Heard");
    WrapperClass::LogEvent("Heard");
    return ReportLog::Count("analytics", "Heard") > before;
  };
  GlobalPanelBase* const currencies[] = {Core::Instance()->coinsManager, Core::Instance()->gemsManager};
  for (GlobalPanelBase* currency : currencies) {
    currency->Add(5.5);
    currency->Subtract(2);
    CHECK(isHeard());
    // Both balances are raised without the managers, so one loop body serves either. After the
    // manager's next change the reports have stopped, and they come back once another record is
    // loaded.
    Player().privateData.totalCoins += 1000;
    Player().privateData.totalGems += 1000;
    currency->Add(1);
    CHECK_FALSE(isHeard());
    SaveManager::PopulateSaveData(R"({"e":70,"f":9})", "", "");
    currency->Add(1);
    CHECK(isHeard());
  }
  Player().privateData.totalGems += 1000;
  currencies[1]->Add(1);
  Restart();
  Core::Instance()->Init();
  CHECK_FALSE(isHeard());
}

TEST_CASE_FIXTURE(Fixture, "an opinion about the level of the day costs no try") {
  LevelData::Instance()->CurrentLevelType = BuildConfig::LevelType::LevelOfTheDay;
  LevelOfTheDay::Instance().PlayLevel();
  Windows().ShowWindow("Game/WLevelFeedback")->Get<WLevelFeedback>()->OnButtonClick("up");
  CHECK(ReportLog::Count("analytics", "Thumbs Up LOTD") == 1);
  CHECK(Player().privateData.levelofthedayHasPlayedGame);
  CHECK(Player().privateData.levelofthedayLoseCounter == 0);
}

TEST_CASE_FIXTURE(Fixture, "the loyalty programme hears what the shop holds") {
  LoyaltyFunctions::TrackStoreImpression();
  const std::string products = ReportLog::All().back().data.at("products");
  CHECK(products.starts_with("xs_gems_2 USD 1.99\n"));
  CHECK(products.find("\ndaily_life PTS 90\n") != products.npos);
}

TEST_CASE_FIXTURE(Fixture, "what services tell is only taken when it can be read") {
  Frames(0.1f);
  const Core& core = *Core::Instance();
  CHECK(core.organicPlayer);
  core.attributionObjScript->OnConversionData(
      {{"af_status", "Non-organic"}, {"media_source", "a friend"}, {"install_time", "yesterday"}});
  CHECK_FALSE(core.organicPlayer);
  CHECK(core.mediaSource == "a friend");
  // The install time can't be read, so the stored attribution stays as it was, though the source
  // is already used in this run.
  CHECK(Player().privateData.attributionData->status == "Organic");

  const int gems = Player().privateData.totalGems;
  CHECK(LoyaltyFunctions::HandleRedeem(5, "gem", "r1"));
  CHECK_FALSE(LoyaltyFunctions::HandleRedeem(5, "castle", "r2"));
  CHECK(Player().privateData.totalGems == gems + 5);
  CHECK(ReportLog::Count("loyalty", "redemption complete") == 1);
}

TEST_CASE_FIXTURE(Game, "the board's reports reach each service, keys with their values") {
  // Writes what it hears into a string outside itself, since the hub takes ownership of the
  // service.
  struct Service final : IAnalyticsIntegration {
    explicit Service(std::string& heard) : heard(heard) {}
    std::string GetName() const override { return "test"; }
    void Event(const std::string& name) override { heard += name + " "; }
    void Event(const std::string& name, const std::optional<Segmentation>& table) override {
      heard += name + "(" + (table ? Json::Write(*table) : "none") + ") ";
    }
    std::string& heard;
  };
  std::string heard;
  ZelmorAnalytics::Event("before");
  auto* hub = SceneObject::Make("Hub")->Add<ZelmorAnalytics>();
  ZelmorAnalytics::Event("nobody");
  hub->integrations.push_back(std::make_unique<Service>(heard));
  ZelmorAnalytics::Event("start");
  ZelmorAnalytics::Event("sum", 2.5f);
  ZelmorAnalytics::Event("keys", std::vector<std::string>{"level:5", "mode:hard"});
  // A part without a colon, or the same key twice, spoils the whole table: the event still goes
  // out, but without it.
  ZelmorAnalytics::Event("bad", std::vector<std::string>{"level"});
  ZelmorAnalytics::Event("twice", std::vector<std::string>{"level:5", "level:6"});
  hub->log = false;
  ZelmorAnalytics::Event("silent");
  CHECK(heard == R"(start sum keys({"level":"5","mode":"hard"}) bad(none) twice(none) )");
}

TEST_CASE_FIXTURE(Game, "a newcomer can read what to agree to, in each language") {
  Core::Instance()->Init();
  LocalizationTable& texts = *LocalizationTable::Instance();
  auto* dialog = Templates::Make("InitScene/Kestrova GDPR")->Get<GDPRUIController>();
  for (const std::string& language : texts.Languages()) {
    texts.SetCurrentLanguage(language);
    dialog->ShowTOS();
    CHECK(Device::LastLink().ends_with("/pages/terms." + language + ".html"));
    dialog->ShowPrivacyPolicy();
    CHECK(Device::LastLink().ends_with("/pages/privacy." + language + ".html"));
  }
  // With a publisher's address set, the link leads there and no longer carries the language.
  Setup::Set("publisher.address", "https://publisher.example");
  dialog->ShowTOS();
  CHECK(Device::LastLink() == "https://publisher.example/tos.php");
  dialog->Accept();
}
