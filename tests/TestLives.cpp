/*
 * Checks how lives are lost, come back with time and stand still while they are endless. A life
 * takes 30 minutes, and the tests move the clock by hand instead of waiting. The fixture sets the
 * clock before the game starts; ComeHome then writes a count and a past moment into the save and
 * has the lives read it, and Pass jumps ahead and runs frames so that the game catches up. Times
 * left are in seconds, while waits and gifts are given in minutes.
 */
#include "GameFixture.h"
#include "economy/lives/LifeManager.h"
#include "engine/Clock.h"
#include "engine/Scenes.h"
#include "foundation/Periods.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/TimeManager.h"
#include "shell/title/StartGame.h"

namespace {

const DateTime start(2026, 3, 1, 12);

// A player at home, at noon.
struct Player : Game {
  Player() {
    Clock::SetUtcNow(start);
    StartGame();
    Core::Instance()->Init();
    Frames(0.02f);
  }
  // Goes home with so many lives, while the next one waits for some minutes.
  void ComeHome(int count, double waited) {
    record.lives = count;
    record.lastTimeLivesChanged = Clock::UtcNow().AddMinutes(-waited);
    // Init has to come after both writes, as it works out from them what came back in the
    // meantime.
    lives.Init();
    Frames(0.1f);
  }
  void Pass(double minutes) {
    Clock::SetUtcNow(Clock::UtcNow().AddMinutes(minutes));
    Frames(1.1f);
  }

  PrivateData& record = SaveManager::privateData();
  LifeManager& lives = LifeManager::Instance();
};

}  // namespace

TEST_CASE_FIXTURE(Player, "lives come back one by one") {
  struct Case {
    int before;
    double waited;
    int after;
    double next, full;  // minutes
  };
  // After 65 minutes from 0 lives, two have come back and 5 minutes are left over: the next is due
  // in 25, and all five in 25 + 2 * 30 = 85. With 95 minutes three would be due, but the count
  // stops at 5 and -1 says that nothing is awaited.
  const Case cases[] = {
      {3, 10, 3, 20, 50}, {3, 0, 3, 30, 60}, {3, 95, 5, -1, -1}, {0, 65, 2, 25, 85}, {0, 1e6, 5, -1, -1},
  };
  for (const Case& each : cases) {
    CAPTURE(each.waited);
    ComeHome(each.before, each.waited);
    Frames(1);
    CHECK(lives.CurrentLives() == each.after);
    const auto minutes = [](double seconds) { return seconds < 0 ? -1 : std::round(seconds / 60); };
    CHECK(minutes(lives.GetNextLiveTimeLeft()) == each.next);
    CHECK(minutes(lives.GetFullLiveTimeLeft()) == each.full);
  }
}

TEST_CASE_FIXTURE(Player, "the wait begins with the first lost life, and gifts leave it alone") {
  ComeHome(5, 500);
  // The 500 minutes at full lives count for nothing, so a whole wait of 1800 seconds begins here.
  lives.ReducesLives(1);
  CHECK(lives.GetNextLiveTimeLeft() == 1800);
  Pass(10);
  lives.ReducesLives(1);
  CHECK(std::round(lives.GetNextLiveTimeLeft() / 60) == 20);
  lives.AddLives(1);
  CHECK(std::round(lives.GetNextLiveTimeLeft() / 60) == 20);

  // A won level gives its life back, also at the moment when the next one comes.
  Pass(19.9);
  // Four lives are left and the next is 0.1 minutes away. One lost and given back makes four
  // again, and the wait still ends on time with the fifth.
  lives.ReducesLives(1);
  lives.ForceChangeLife(1);
  Pass(1);
  CHECK(lives.CurrentLives() == 5);

  int changes = 0;
  lives.LivesAdded.Add(&lives, [&](int, int) { ++changes; });
  lives.AddLives(2);
  CHECK(lives.CurrentLives() == 5);
  // Nothing was added to a full count, so listeners must not be told of a change.
  CHECK(changes == 0);
}

TEST_CASE_FIXTURE(Player, "bought lives don't lock the player out") {
  ComeHome(4, 5);
  lives.AddLives(5);
  lives.ReducesLives(2);
  Core::Instance()->LoadScene(SceneID::DecorScene);
  Frames(3);
  CHECK(Scenes::ActiveIndex() == SceneID::DecorScene);
  CHECK_FALSE(*SaveManager::forceLoadServerData);
}

TEST_CASE_FIXTURE(Player, "a clock that was turned back costs who has no account nothing") {
  record.lives = 2;
  // The last change lies an hour ahead of the clock, so the time since then is negative. It must
  // not take lives away or stop the way home.
  record.lastTimeLivesChanged = start.AddMinutes(60);
  Core::Instance()->LoadScene(SceneID::DecorScene);
  Frames(6);
  CHECK(Scenes::ActiveIndex() == SceneID::DecorScene);
  CHECK_FALSE(*SaveManager::forceLoadServerData);
  CHECK(lives.CurrentLives() == 2);
  CHECK(lives.GetNextLiveTimeLeft() > 1700);
}

TEST_CASE_FIXTURE(Player, "while lives are endless none is lost and none comes back") {
  ComeHome(3, 10);
  lives.AddInfiniteLife(60);
  lives.ReducesLives(1);
  CHECK(lives.CurrentLives() == 3);
  Pass(30);
  // 30 endless minutes remain, then the 20 still missing from the wait: 50. The fifth life takes
  // 30 more: 80.
  CHECK(std::round(lives.GetNextLiveTimeLeft() / 60) == 50);
  CHECK(std::round(lives.GetFullLiveTimeLeft() / 60) == 80);
  Pass(10);
  lives.AddInfiniteLife(60);
  CHECK(std::round(lives.GetInfiniteLiveTimeLeft() / 60) == 80);
  Pass(79);
  CHECK(lives.CurrentLives() == 3);

  // The ten minutes that it had waited before go on to count, once.
  Pass(2);
  CHECK_FALSE(lives.IsInfiniteLife());
  // Endless lives ended a minute ago, so 19 of the 20 minutes remain.
  CHECK(std::round(lives.GetNextLiveTimeLeft() / 60) == 19);
  Pass(20);
  CHECK(lives.CurrentLives() == 4);
  Pass(28);
  CHECK(lives.CurrentLives() == 4);
  Pass(3);
  CHECK(lives.CurrentLives() == 5);
}

TEST_CASE_FIXTURE(Player, "a level that began when endless lives had just run out, and without any other, is free") {
  ComeHome(1, 0);
  lives.ReducesLives(1);
  CHECK(lives.HasLevelCostLife());
  lives.ReducesLives(1);
  // There was no life to take, so the count stays at 0 and the level is noted as free.
  CHECK_FALSE(lives.HasLevelCostLife());
  CHECK(lives.CurrentLives() == 0);
}

TEST_CASE_FIXTURE(Player, "only running out of lives is counted") {
  ComeHome(2, 0);
  lives.ReducesLives(1);
  CHECK(record.energyDepletedCount == 0);
  // Three are asked for but one is there. The count stops at 0, and this is one depletion; losing
  // again at 0 adds none.
  lives.ReducesLives(3);
  CHECK(lives.CurrentLives() == 0);
  CHECK(record.energyDepletedCount == 1);
  lives.ReducesLives(1);
  CHECK(record.energyDepletedCount == 1);
  CHECK(LifeManager::GetInfiniteLifeDurationText(90) == "1h");
  CHECK(LifeManager::GetInfiniteLifeDurationText(0.5) == "30s");
}

TEST_CASE_FIXTURE(Player, "endless lives by a clock that was a month ahead last as meant, once it's put right") {
  SaveManager::publicData().firstDayPlayed = start;
  ServerClock().canUpdateLoginInfoToDB = true;  // as at home
  Pass(31 * 24 * 60);
  lives.AddInfiniteLife(30);
  // The gift was given 31 days ahead. Kept as a bare end date it would now last those 31 days too,
  // instead of 30 minutes.
  Clock::SetUtcNow(start);
  Frames(1.1f);
  CHECK(std::round(lives.GetInfiniteLiveTimeLeft() / 60) == 30);
}

TEST_CASE_FIXTURE(Player, "endless lives survive a start by a clock that is wrong, once it's put right") {
  SaveManager::publicData().firstDayPlayed = start.AddDays(-9);
  lives.Init();
  lives.AddInfiniteLife(660);
  for (const double hours : {12., -5., -20., 24. * 365}) {
    CAPTURE(hours);
    const DateTime now = Clock::UtcNow();
    const double left = lives.GetInfiniteLiveTimeLeft();
    // The clock goes wrong and then right again, with a correction after both. Twelve hours ahead
    // is past the end of the 660 minutes, yet less than 5 seconds may be lost, and none gained.
    for (const DateTime time : {now.AddHours(hours), now}) {
      Clock::SetUtcNow(time);
      Periods::PutRight();
      Frames(1.1f);
    }
    CHECK(left - lives.GetInfiniteLiveTimeLeft() < 5);
    CHECK(lives.GetInfiniteLiveTimeLeft() <= left);
  }
  // They run out once, and hold up the wait for the next life.
  ComeHome(2, 0);
  // The wait stood still for the 660 minutes, so hardly more than one has counted. Another 30
  // bring the third life.
  Pass(661);
  CHECK_FALSE(lives.IsInfiniteLife());
  CHECK(lives.CurrentLives() == 2);
  Pass(30);
  CHECK(lives.CurrentLives() == 3);
  Pass(24 * 60);
  Periods::PutRight();
  CHECK_FALSE(lives.IsInfiniteLife());
}
