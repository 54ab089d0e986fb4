/*
 * Moves the clock by frames, jumps and pauses and checks what depends on it: the new day,
 * cooldowns, lives, the daily reward and the server's time. Day starts a game ten seconds before
 * midnight and counts the calls of OnDayChanged in steps. The last test restarts the engine on
 * Day's data folder and takes the time from a web server instead.
 */
#include <chrono>

#include "CloudFixture.h"
#include "GameFixture.h"
#include "economy/lives/LifeManager.h"
#include "engine/Clock.h"
#include "engine/Setup.h"
#include "engine/Tween.h"
#include "events/daily/DailyReward.h"
#include "foundation/CooldownManager.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/Settings.h"
#include "shell/TimeManager.h"

namespace {

struct Day : Game {
  Day() {
    // The clock has to be set before the save and Core are initialised, so that they begin on this
    // day.
    Clock::SetUtcNow(DateTime(2024, 3, 31, 23, 59, 50));
    SaveManager::Init(PlayerData());
    Core::Instance()->Init();
    time = Core::Instance()->timeManager;
    time->canUpdateLoginInfoToDB = true;
    // Set before the first frames run, so the call at the start is counted too and steps is 1 when
    // a test begins.
    time->OnDayChanged = [this] { ++steps; };
    Frames(1);
  }
  PlayerData& Player() { return SaveManager::playerData(); }

  TimeManager* time;
  int steps = 0;
};

}  // namespace

TEST_CASE_FIXTURE(Day, "midnight resets the day once") {
  CHECK(steps == 1);
  CHECK(Player().publicData.lastTimePlayed == DateTime(2024, 3, 31));
  CHECK(time->GetTotalDaysPlayed() == 1);
  Player().privateData.voteCountToday = 3;
  Player().privateData.limitAdsBonusCounter[2] = 5;
  Player().todayTotalSession = 4;

  // Asks for the login step again within the same day: OnDayChanged comes once more, but the day's
  // counters stay.
  time->willSetLoginInfo = true;
  Frames(5);
  CHECK(steps == 2);
  CHECK(Player().privateData.voteCountToday == 3);

  // About 6 of the 10 seconds to midnight are used up by now, so these ten cross it.
  Frames(10);
  CHECK(steps == 3);
  CHECK(Player().privateData.voteCountToday == 0);
  CHECK(Player().privateData.limitAdsBonusCounter == std::vector<int>(13));
  CHECK(Player().todayTotalSession == 1);
  CHECK(time->GetTotalDaysPlayed() == 2);
}

TEST_CASE_FIXTURE(Day, "what counts down doesn't lose time in a long frame") {
  int calls = 0;
  Repeat(time, 1, 1, [&calls] { ++calls; }).RealTime();
  Player().privateData.voteCountToday = 3;
  Engine::Frame(0.01f);
  // A single frame of ten hours: from about 23:59:51 it leads to 09:59:51 on the next day, and the
  // repeated call still comes once, not once for each second.
  Engine::Frame(36000);
  Frames(0.05f);
  CHECK(calls == 1);
  CHECK(time->ServerTime() - DateTime(2024, 4, 1, 9, 59, 50) < 2);
  CHECK(time->ServerTime() > DateTime(2024, 4, 1, 9, 59, 50));
  CHECK(Player().privateData.voteCountToday == 0);
}

TEST_CASE_FIXTURE(Day, "a clock that was ahead and is put right delays nothing") {
  constexpr CooldownID id{7};
  CooldownManager::StartCooldown(id, 1);
  Player().privateData.lives = 1;
  Player().privateData.lastTimeLivesChanged = Clock::UtcNow();
  LifeManager::Instance().Init();
  // Both starting times now lie 30 days ahead. The wait must not grow by those days but stay
  // within the cooldown's full minute.
  Clock::SetUtcNow(Clock::UtcNow().AddDays(-30));
  Frames(1.1f);
  CHECK(CooldownManager::GetCooldown(id, true) <= 60);
  Clock::SetUtcNow(Clock::UtcNow().AddMinutes(31));
  Frames(1.1f);
  CHECK(Player().privateData.lives == 2);
  CHECK(CooldownManager::GetCooldown(id, true) == 0);
  // A claim dated 30 days ahead doesn't block the reward, whereas one dated a single day ahead
  // still does.
  CHECK(DailyReward::RewardCanClaim({.lastClaim = Clock::UtcNow().AddDays(30), .count = 1}));
  CHECK_FALSE(DailyReward::RewardCanClaim({.lastClaim = Clock::UtcNow().AddDays(1), .count = 1}));
}

TEST_CASE_FIXTURE(Day, "the game's time is the server's once that is known") {
  // The added time is in minutes and counts once the server's time is known: 12:00 plus 90 minutes
  // is 13:30.
  Player().addedTime = 90;
  CHECK(time->GetCurrentTime() == Clock::UtcNow());
  time->SetServerTime(DateTime(2024, 5, 1, 12));
  CHECK(time->GetCurrentTime() == DateTime(2024, 5, 1, 13, 30));
  CHECK(time->CurrentMonth() == "May");
  CHECK(time->GetPreviousMonthAndYear(0) == "May_2024");
  // Five months back from May 2024 crosses the turn of the year; a month ahead gives a fixed text
  // instead.
  CHECK(time->GetPreviousMonthAndYear(-5) == "December_2023");
  CHECK(time->GetPreviousMonthAndYear(1) == "NOT AVAILABLE");
}

TEST_CASE_FIXTURE(Day, "the time that the game slept counts") {
  time->SetServerTime(DateTime(2024, 5, 1, 12));
  Engine::Pause(true);
  Clock::Advance(3600, true);
  Engine::Pause(false);
  CHECK(time->ServerTime() == DateTime(2024, 5, 1, 13));
}

TEST_CASE_FIXTURE(Day, "a device's clock that leaves out midnight brings the new day, also while the game sleeps") {
  // After a pause the new day has to come within 0.1 seconds; a game that is awake gets 1.1.
  for (const auto& [sleeps, seconds] : {std::pair(false, 1.1f), std::pair(true, 0.1f)}) {
    CAPTURE(sleeps);
    Player().privateData.voteCountToday = 3;
    if (sleeps) Engine::Pause(true);
    // Jumps two days at once, so no frame sees midnight itself. The second round goes on from the
    // date the first one left.
    Clock::SetUtcNow(Clock::UtcNow().AddDays(2));
    if (sleeps) Engine::Pause(false);
    Frames(seconds);
    CHECK(Player().privateData.voteCountToday == 0);
  }
}

TEST_CASE("a build for a store without a cloud has the time from a web server") {
  const CloudFixture web;
  const Day day;  // by the device's clock, which is years late
  for (const auto& [server, isThere] : {std::pair(web.address + "/config", true), {"http://127.0.0.1:1", false}}) {
    // Both rounds need a fresh start to ask their server. The time manager is fetched anew below,
    // since the one in day belongs to the engine that was stopped.
    Engine::Stop();
    Engine::Start({.dataFolder = day.folder.path});
    Core::Instance()->Init();
    Settings::Get().targetPlatform = TargetPlatform::Amazon;
    Setup::Set("time.server", server);
    TimeManager* time = &ServerClock();
    time->canUpdateLoginInfoToDB = true;
    int days = 0;
    time->OnDayChanged = [&days] { ++days; };
    Game::Frames(0.1f);
    CHECK(time->IsServerTimeAvailable() == isThere);
    CHECK(days == 1);
    // The device's clock stands in 2024 here, so a time close to the system's own can't come from
    // it.
    const auto now = std::chrono::system_clock::now().time_since_epoch() / std::chrono::milliseconds(1);
    if (isThere) CHECK(DateTime::FromUnixMilliseconds(now) - time->ServerTime() < 60);
  }
}
