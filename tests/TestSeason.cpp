#include "GameFixture.h"
#include "LogLines.h"
#include "engine/Clock.h"
#include "events/SeasonalManager.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "session/GameStatus.h"
#include "shell/Core.h"

namespace {

// A player of level 30 who hears of a winter's season.
struct Winter : Game {
  Winter() {
    Clock::SetUtcNow(DateTime(2026, 12, 26, 12));
    Core::Instance()->Init();
    outside->now = Clock::UtcNow;
    SaveManager::playerData().publicData.currentLevelPlayed = 30;
    Player().totalSeasonalCurrency = 500;  // of an older season
  }
  static void Hear(const char* version = "1.0") {
    Season().AssignSeasonData(
        R"({"seasonType": 0, "startDate": "2026-12-25T00:00:00Z", "endDate": "2027-01-08T00:00:00Z",
                                  "minVersionGooglePlay": ")" +
        std::string(version) + "\"}");
  }
  static PrivateData& Player() { return SaveManager::playerData().privateData; }
  static SeasonalManager& Season() { return *Core::Instance()->seasonalManager; }
};

}  // namespace

TEST_CASE_FIXTURE(Winter, "a season runs from its first moment to its last, for players who have come far enough") {
  Hear();
  CHECK(Player().totalSeasonalCurrency == 0);
  struct Moment {
    DateTime now;
    bool isAvailable, isLastThreeDays;
  };
  for (const Moment& moment : {Moment{DateTime(2026, 12, 24, 23, 59, 59), false, false},
                               {DateTime(2026, 12, 25), true, false},
                               {DateTime(2027, 1, 5), true, true},
                               {DateTime(2027, 1, 7, 23, 59, 59), true, true},
                               {DateTime(2027, 1, 8), false, true}}) {
    CAPTURE(moment.now.Iso());
    Clock::SetUtcNow(moment.now);
    CHECK(Season().isAnySeasonAvailable() == moment.isAvailable);
    CHECK(Season().isActive() == moment.isAvailable);
    CHECK(Season().isLastThreeDays() == moment.isLastThreeDays);
  }
  Clock::SetUtcNow(DateTime(2026, 12, 26));
  SaveManager::playerData().publicData.currentLevelPlayed = 29;
  CHECK(Season().isAnySeasonAvailable());
  CHECK_FALSE(Season().isActive());
}

TEST_CASE_FIXTURE(Winter, "a season for another version, or with none, isn't on") {
  for (const char* version : {"99.0", "soon", ""}) {
    CAPTURE(version);
    Hear(version);
    CHECK_FALSE(Season().isAnySeasonAvailable());
    CHECK_FALSE(Season().shouldShowAnnouncement());
  }
}

TEST_CASE_FIXTURE(Winter, "a full quest gives the season's coupons once a day") {
  CHECK_FALSE(Season().TryClaimReward("monday", false));
  Hear();
  CHECK(Season().IsActiveAndCanClaim("monday"));
  CHECK(Season().TryClaimReward("monday", false));
  CHECK_FALSE(Season().TryClaimReward("monday", false));
  CHECK(Season().TryClaimReward("whoopee", false));
  CHECK_FALSE(Season().TryClaimReward("other", false));
  CHECK(Player().totalSeasonalCurrency == 60);
  Clock::SetUtcNow(DateTime(2026, 12, 27));
  CHECK(Season().TryClaimReward("monday", false));
}

TEST_CASE_FIXTURE(Winter, "bombs of won levels give coupons only during a season") {
  GameStatus::Instance().CurrentSessionStatus()[Status::generate_keys] = 7;
  Season().AddVoucherFromDestroyedBooster();
  CHECK(Player().totalSeasonalCurrency == 500);
  Hear();
  Season().AddVoucherFromDestroyedBooster();
  CHECK(Player().totalSeasonalCurrency == 7);
}
