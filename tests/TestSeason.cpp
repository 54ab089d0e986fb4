/*
 * Checks the winter season, the December calendar and the event for wins on two days by moving the
 * clock and then reading the player's record. Tests built on Winter start at noon on 26 December
 * 2026, at level 30 and with 500 coupons left over. The season is unknown until Hear hands over
 * its JSON, which is why some tests first look at what happens without it. The game's time source
 * is tied to the same clock, so setting the clock moves season, daily claims and calendar doors
 * together.
 */
#include "GameFixture.h"
#include "LevelFixture.h"
#include "board/GameStatus.h"
#include "engine/Clock.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "events/calendar/CalendarEventManager.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/Days.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusData.h"
#include "foundation/EventBusType.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "session/FieldAssistant.h"
#include "session/rules/MatchClickRule.h"
#include "shell/Core.h"
#include "spare/OneShotEvent.h"

namespace {

// A player of level 30 who hears of a winter's season.
struct Winter : Game {
  Winter() {
    Begin();
    SaveManager::publicData().currentLevelPlayed = 30;
    Player().totalSeasonalCurrency = 500;  // of an older season
  }
  // Static, as Hear is, so that a test with another fixture can bring about the same season; it
  // sets neither the level nor the purse.
  static void Begin() {
    Clock::SetUtcNow(DateTime(2026, 12, 26, 12));
    Core::Instance()->Init();
    outside->now = Clock::UtcNow;
  }
  static void Hear(const char* version = "1.0") {
    Season().AssignSeasonData(
        R"({"seasonType": 0, "startDate": "2026-12-25T00:00:00Z", "endDate": "2027-01-08T00:00:00Z",
                                  "minVersionGooglePlay": ")" +
        std::string(version) + "\"}");
  }
  static PrivateData& Player() { return SaveManager::privateData(); }
};

}  // namespace

TEST_CASE_FIXTURE(Winter, "a season runs from its first moment to its last, for players who have come far enough") {
  Hear();
  CHECK(Player().totalSeasonalCurrency == 0);
  struct Moment {
    DateTime now;
    bool isAvailable, isLastThreeDays;
  };
  // The start counts and the end doesn't: midnight on 25 December is in, midnight on 8 January is
  // out. The last three days are counted back from the end, so they begin on the 5th. That answer
  // stays true once the season is over, so it alone doesn't say that a season runs.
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
  SaveManager::publicData().currentLevelPlayed = 29;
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
  // Without a season the claim is refused, and it mustn't use up the day, or the first claim after
  // Hear would fail.
  CHECK_FALSE(Season().TryClaimReward("monday", false));
  Hear();
  CHECK(Season().IsActiveAndCanClaim("monday"));
  CHECK(Season().TryClaimReward("monday", false));
  CHECK_FALSE(Season().TryClaimReward("monday", false));
  CHECK(Season().TryClaimReward("whoopee", false));
  CHECK_FALSE(Season().TryClaimReward("other", false));
  // Two claims were paid, 30 coupons each, into a purse that Hear had emptied. The repeated and
  // the unknown quest added nothing.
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

TEST_CASE("a power-up that goes off after the win was counted brings no coupons, and none are shown for it") {
  Level board({"rrg",  //
               "ggb"});
  board.Use<MatchClickRule>();
  board.AskFor('r', 2);
  Winter::Begin();
  Winter::Hear();
  Text* shown = Templates::Make("Level/End")->FindBelow("Earned Coupons")->Get<Text>();
  FieldAssistant::main->earnedCouponText = shown;
  board.Start();
  GameStatus::Instance().Add(Status::generate_keys, 16);
  board.Played<MatchClickRule>().Tap(&board.At(0, 1));
  // Stops as soon as the goal is met, before the level has ended. 500 frames of 0.01 seconds are
  // the limit, so a tap that fails can't hang the test.
  for (int frames = 0; frames < 500 && !board.Session().IsCompleteTarget(); ++frames) Game::Frames(0.01f);
  board.Played<MatchClickRule>().OnPause(true);  // the phone is put away, which counts the win
  GameStatus::Instance().Add(Status::generate_keys, 1);
  board.RunUntil(PlayingMode::NA);
  CHECK(Winter::Player().totalSeasonalCurrency == 16);
  CHECK(shown->text.ends_with(" 16"));
}

TEST_CASE_FIXTURE(Winter, "a level that began within the season brings its coupons, also when that ends meanwhile") {
  Hear();
  GameStatus::Instance().CurrentSessionStatus()[Status::generate_keys] = 7;
  // This flag carries the level past the end: the clock then moves to the first moment outside the
  // season, yet the 7 keys and a quest's 30 coupons are still paid, 37 in all.
  Season().hasLevelBegun = true;
  Clock::SetUtcNow(DateTime(2027, 1, 8));
  Season().AddVoucherFromDestroyedBooster();
  CHECK(Player().totalSeasonalCurrency == 7);
  CHECK(Season().TryClaimReward("monday", false));
  CHECK(Player().totalSeasonalCurrency == 37);
}

TEST_CASE_FIXTURE(Winter, "the purse is emptied when the season is announced, before any coupons are sold") {
  Clock::SetUtcNow(DateTime(2026, 12, 24, 12));
  Hear();
  CHECK(Player().totalSeasonalCurrency == 0);
  Clock::SetUtcNow(DateTime(2026, 12, 25));
  Player().totalSeasonalCurrency = 3000;
  Hear();
  Season().OnRecordReplaced();
  CHECK(Player().totalSeasonalCurrency == 3000);
}

TEST_CASE_FIXTURE(Winter, "a new season's room gives its gifts again, also after New Year only once") {
  Player().prestigeRewardClaimed.resize(13);
  Player().prestigeRewardClaimed[SeasonalManager::ROOM] = {true, true, true};
  Player().currentActiveSeasonalId = "Christmas2025";
  Hear();
  Season().OnRecordReplaced();
  CHECK(Player().currentActiveSeasonalId == "Christmas2026");
  CHECK(Player().prestigeRewardClaimed[SeasonalManager::ROOM] != std::vector{true, true, true});
  Player().prestigeRewardClaimed[SeasonalManager::ROOM].assign(3, true);
  // The year has changed but the season hasn't: if January counted as a new one, the gifts claimed
  // above would be given again.
  Clock::SetUtcNow(DateTime(2027, 1, 2));
  Season().OnRecordReplaced();
  CHECK(Player().prestigeRewardClaimed[SeasonalManager::ROOM] == std::vector{true, true, true});
}

TEST_CASE_FIXTURE(Winter, "each morning in December a door of the calendar opens, and a missed one stays lost") {
  outside->isServerTimeKnown = [] { return true; };
  CalendarEventManager& calendar = AdventCalendar();
  const auto at = [](int year, int month, int day) { Clock::SetUtcNow(DateTime(year, month, day, 9)); };
  struct Day {
    int month, day, door;
  };
  // Doors count from 0, so the door is the day less one: 24 December opens 23. Outside of 1 to 24
  // December the index is -1 and nothing is shown.
  for (const Day& one : {Day{11, 30, -1}, {12, 1, 0}, {12, 24, 23}, {12, 25, -1}, {1, 1, -1}}) {
    CAPTURE(one.month);
    CAPTURE(one.day);
    at(2027, one.month, one.day);
    CHECK(calendar.CurrentRewardIndex() == one.door);
    CHECK(calendar.ShouldShow() == (one.door >= 0));
  }
  at(2027, 12, 1);
  const double coins = Player().totalCoins;
  for (int times = 0; times < 2; ++times) calendar.Claim(0);
  CHECK(Player().totalCoins == coins + 50);
  CHECK_FALSE(calendar.ShouldShow());
  at(2027, 12, 3);
  CHECK(calendar.ShouldShow());
  calendar.Claim(2);
  // The film for yesterday's door ends after midnight: today's has one, too.
  calendar.OnRewardVideoWatched(1);
  // A film for another door than today's leaves the time of the last bonus alone, so the one for
  // door 2 still counts.
  CHECK(Days::IsNewSince(Player().lastTimeClaimCalendarEventBonusAds));
  calendar.OnRewardVideoWatched(2);
  CHECK_FALSE(Days::IsNewSince(Player().lastTimeClaimCalendarEventBonusAds));
  CHECK(Player().calendarEventRewardClaimed[0]);
  CHECK_FALSE(Player().calendarEventRewardClaimed[1]);

  // A device whose clock is wrong at the start deletes nothing, and the next year begins anew.
  at(2030, 6, 1);
  CHECK_FALSE(calendar.ShouldShow());
  at(2027, 12, 4);
  CHECK(calendar.IsClaimed(2));
  // Claims belong to a year: in 2028 door 2 reads as closed though it was opened in 2027, and
  // after the first new claim the old flag is gone from the record as well.
  at(2028, 12, 4);
  CHECK_FALSE(calendar.IsClaimed(2));
  calendar.Claim(3);
  CHECK_FALSE(Player().calendarEventRewardClaimed[2]);
}

TEST_CASE_FIXTURE(Winter, "two levels won on Sunday and Monday pay once, with coupons during a season") {
  OneShotEvent::Init();
  Hear();
  const auto win = [](int level, int day) {
    Clock::SetUtcNow(DateTime(2026, 12, day));
    SaveManager::publicData().currentLevelPlayed = level;
    EventBus::Instance().TriggerEvent(EventBusType::ONE_SHOT_LEVEL_COMPLETE, EventBusData::LevelCompleteData{});
  };
  const double coins = Player().totalCoins;
  win(800, 27);
  win(801, 29);  // a Tuesday
  win(801, 27);
  // Three wins have left a count of one and paid nothing yet; the one on Tuesday lies outside the
  // two days.
  CHECK(Player().oneShotCount == 1);
  CHECK(Player().totalCoins == coins);
  win(801, 28);
  win(801, 28);
  // Monday's first win completes the pair and pays 250 coins and 30 coupons, its repeat pays
  // nothing.
  CHECK(Player().totalCoins == coins + 250);
  CHECK(Player().totalSeasonalCurrency == 30);
  Clock::SetUtcNow(DateTime(2026, 12, 30));
  OneShotEvent::Init();
  CHECK(Player().oneShotCount == 0);
}
