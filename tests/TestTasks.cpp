/*
 * Follows the daily tasks and the two-week track of prizes through days, restarts and clocks that
 * are wrong. The fixture starts the game at a fixed date, and moving on in time means ending it,
 * setting the clock and starting again, so what is checked has gone through the save. Most cases
 * write straight into the saved record, let the manager act on it and read the record again. The
 * last one does without the fixture and plays against a cloud whose clock differs from the
 * device's.
 */
#include <map>
#include <set>

#include "CloudGame.h"
#include "board/GameStatus.h"
#include "engine/Clock.h"
#include "engine/Random.h"
#include "foundation/Periods.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"
#include "vaza/tasks/TaskKind.h"
#include "vaza/tasks/TaskManager.h"

namespace {

struct Fixture : Game {
  Fixture() {
    Clock::SetUtcNow(DateTime(2026, 3, 2, 9, 0, 0));
    Start();
  }
  // The game ends and begins again some days later.
  void Later(double days) {
    // The date is read before the restart and set before Start, so Init already sees the new day
    // when it decides which tasks are due.
    const DateTime date = Clock::UtcNow().AddDays(days);
    Restart();
    Clock::SetUtcNow(date);
    Start();
  }
  void Start() {
    Core::Instance()->Init();
    // Fetched at each start. A pointer or reference taken before Later shouldn't be used after it.
    manager = Core::Instance()->taskManager;
    // Level 10 is enough for tasks to count; the case about counting shows that at 9 they don't.
    SaveManager::publicData().currentLevelPlayed = 10;
    SaveManager::privateData().dialogueShowed[0] = true;
  }
  static TaskData& Saved() { return *SaveManager::privateData().taskData; }
  // Lists the goals in the order in which the record holds them, so a comparison also notices
  // tasks that changed places.
  static std::string Names() {
    std::string names;
    for (const auto& [name, goal] : Saved().dailyTasksGoal) names += name + " " + std::to_string(goal) + ", ";
    return names;
  }

  TaskManager* manager;
};

}  // namespace

TEST_CASE_FIXTURE(Fixture, "a track begins with the same two days, and ends after two weeks") {
  const std::string first = "destroy_tile_any 350, use_moves 300, destroy_tile_random_1 600, ";
  CHECK(Names() == first);
  CHECK(Saved().randomColorsTask.size() == 1);
  // From 9:00 this leads to 11:24 on the same day, so nothing is dealt anew.
  Later(0.1);
  CHECK(Names() == first);
  Later(1);
  CHECK(Names() == "earn_moves 50, destroy_tile_random_2 800, complete_level 35, ");
  // The number of colours follows the task: one for destroy_tile_random_1, two for
  // destroy_tile_random_2.
  CHECK(Saved().randomColorsTask.size() == 2);
  const std::string grand = Saved().mainTaskRewards.back();
  Saved().totalTaskPoint = 300;
  Saved().mainTaskRewardsClaimed[0] = true;
  // With 300 points this prize is reached but not claimed, while the first one is marked as
  // claimed. When the track ends the three bombs must be handed over, and the coins show that
  // nothing else was paid in money.
  Saved().mainTaskRewards[1] = "3 double_bomb";
  const auto owned = [] { return Utilities::GetRegularOwned(Utilities::ParseRegular("1 double_bomb").front()); };
  const double coins = SaveManager::privateData().totalCoins, bombs = owned();
  // Later restarts the game, so what was written into the record by hand has to be saved first.
  SaveManager::SaveGame();
  Later(14);
  CHECK(SaveManager::privateData().totalCoins == coins);
  CHECK(owned() == bombs + 3);
  CHECK(Names() == first);
  CHECK(Saved().totalTaskPoint == 0);
  CHECK(Saved().mainTaskRewards.back() != grand);

  // Played while the clock was a year ahead, which was then put right.
  Later(365);
  Later(-365);
  const int days = Saved().refreshDailyTasksCount;
  Later(1);
  // The day that was dealt in the future must not hold back the next real one.
  CHECK(Saved().refreshDailyTasksCount == days + 1);
}

TEST_CASE_FIXTURE(Fixture,
                  "a start with a clock that is behind costs no track, and one that was ahead makes none longer") {
  // The periods are put right before anything is ended, so a track isn't closed on the strength of
  // a wrong date.
  const auto visitLater = [this](double days) {
    Later(days);
    Periods::PutRight();
    Tasks().EndWhatIsOver();
  };
  const DateTime end = Saved().mainTaskEndDate;
  Saved().totalTaskPoint = 290;
  SaveManager::SaveGame();
  // Each round goes back and returns to the same moment. The longest one, 9500 days, leads to
  // February 2000, long before the track began.
  for (const double days : {1., 30., 9500.}) {
    visitLater(-days);
    visitLater(days);
    CHECK(Saved().totalTaskPoint == 290);
    CHECK(Saved().mainTaskEndDate == end);
  }

  visitLater(365);
  Saved().totalTaskPoint = 50;
  SaveManager::SaveGame();
  visitLater(-365);
  visitLater(1);
  CHECK(Saved().totalTaskPoint == 50);
  // The clock now stands at 3 March, so the track ends on 17 March and not a year later. The
  // points earned while the clock was ahead are kept.
  CHECK(Saved().mainTaskEndDate == Clock::UtcNow().Date().AddDays(14));
}

TEST_CASE_FIXTURE(Fixture, "tasks keep their places, though the cloud gives them back by name") {
  const std::string dealt = Names();
  for (auto* tasks : {&Saved().dailyTasksGoal, &Saved().dailyTasksProgress}) {
    // Sorting by name puts destroy_tile_random_1 before use_moves, which were dealt the other way
    // round. The place matters because SwapTask picks a task by its index.
    const std::map<std::string, int> byName(tasks->begin(), tasks->end());
    tasks->clear();
    for (const auto& [name, count] : byName) (*tasks)[name] = count;
  }
  REQUIRE(Names() != dealt);
  manager->Init();
  CHECK(Names() == dealt);
  CHECK(Saved().dailyTasksProgress.begin()->first == "destroy_tile_any");
}

TEST_CASE_FIXTURE(Fixture, "tasks count what happens, pay once and lead to prizes") {
  GameStatus& status = GameStatus::Instance();
  CHECK(manager->AnyRewardCanClaim());  // the first prize is for coming
  Saved().mainTaskRewardsClaimed[0] = true;
  status.Add(Status::destroy_tile_any, 348);
  CHECK_FALSE(manager->anyTaskCompleted);
  // 348 + 5 would be 353, but progress stops at the goal of 350 and the task pays its 10 points.
  // The second call must add neither progress nor points.
  status.Add(Status::destroy_tile_any, 5);
  status.Add(Status::destroy_tile_any, 5);
  CHECK(Saved().dailyTasksProgress["destroy_tile_any"] == 350);
  CHECK(Saved().totalTaskPoint == 10);
  CHECK(manager->anyTaskCompleted);

  // The random task counts one colour only. The other one is chosen to differ from it, so progress
  // ends at 7 and not at 14.
  const int color = Saved().randomColorsTask.front(), other = color == 3 ? 4 : 3;
  status.Add(static_cast<Status>(color), 7);
  status.Add(static_cast<Status>(other), 7);
  CHECK(Saved().dailyTasksProgress["destroy_tile_random_1"] == 7);

  CHECK_FALSE(manager->AnyRewardCanClaim());
  // With the first prize taken, 10 points reach no further one, but 225 do.
  Saved().totalTaskPoint = 225;
  CHECK(manager->AnyRewardCanClaim());

  SaveManager::publicData().currentLevelPlayed = 9;
  status.Add(Status::use_moves, 5);
  CHECK(Saved().dailyTasksProgress["use_moves"] == 0);
}

TEST_CASE_FIXTURE(Fixture, "a record that lacks parts, or has unknown tasks, gets a new day") {
  TaskData& tasks = Saved();
  const auto rename = [](auto& map) {
    const int value = map.begin()->second;
    // The key is copied because erase would otherwise be handed a reference into the very entry
    // that it removes.
    map.erase(std::string(map.begin()->first));
    map["climb_stairs"] = value;
  };
  SUBCASE("no memory") { tasks.shownTasks.clear(); }
  SUBCASE("no windows") { tasks.alreadyShowAutoPopUpReachPercentWTaskList.clear(); }
  SUBCASE("too many") { tasks.dailyTasksProgress["open_starbox"] = 1; }
  SUBCASE("unknown") {
    // Both maps get the same unknown name, so they still agree with each other and only the name
    // itself is wrong.
    rename(tasks.dailyTasksProgress);
    rename(tasks.dailyTasksGoal);
  }
  SUBCASE("no prizes") { tasks.mainTaskRewardsClaimed.clear(); }
  manager->Init();
  CHECK(Saved().dailyTasksProgress.size() == 3);
  CHECK(manager->ShouldShowWTask());
  CHECK(manager->AnyRewardCanClaim());
  // Swapping at each place shows that the repaired record can be worked with, not just that it has
  // the right size.
  for (int difficulty = 0; difficulty < 3; ++difficulty) manager->SwapTask(difficulty);
  CHECK(Names().find("climb_stairs") == std::string::npos);
}

TEST_CASE_FIXTURE(Fixture, "the window comes up once in a track, and when a task is half done or done") {
  CHECK(manager->ShouldShowWTask());
  manager->UpdateAutoPopupData();
  CHECK_FALSE(manager->ShouldShowWTask());
  // The goal is 300 moves. The sums are 149, 150, 299 and 300, so the window is due at exactly
  // half and at the end, and not one move earlier.
  for (const int moves : {149, 1, 149, 1}) {
    GameStatus::Instance().Add(Status::use_moves, moves);
    CHECK(manager->ShouldShowWTask() == (moves == 1));
    manager->UpdateAutoPopupData();
  }
}

TEST_CASE_FIXTURE(Fixture, "on every day and after any swap there are three tasks that differ") {
  for (int day = 0; day < 60; ++day) {
    CAPTURE(day);
    // The day serves as the seed, so a failure can be repeated from the captured number.
    Random::Seed(static_cast<std::uint64_t>(day));
    manager->ResetAllDailyTask();  // more often than a track has days
    for (int swap = 0; swap < 30; ++swap) {
      const int difficulty = Random::Range(0, 3);
      // A copy, since the swap replaces the entry that it is read from.
      const std::string before = (Saved().dailyTasksGoal.begin() + difficulty)->first;
      manager->SwapTask(difficulty);
      std::set<std::string> names;
      int ofColors = 0;
      for (const auto& [name, goal] : Saved().dailyTasksGoal) {
        names.insert(name);
        ofColors += name.starts_with("destroy_tile_random");
        CHECK(Saved().dailyTasksProgress.contains(name));
      }
      CHECK(names.size() == 3);
      CHECK(ofColors <= 1);
      // The colours must go when their task is swapped away and come back with a new one.
      CHECK(Saved().randomColorsTask.empty() == (ofColors == 0));
      CHECK((Saved().dailyTasksGoal.begin() + difficulty)->first != before);
    }
  }
}

TEST_CASE("Who plays on a device whose clock is a month behind the cloud's keeps what was done") {
  // The offset is added to the device's clock at each call, so the cloud stays 30 days ahead while
  // time runs.
  CloudFixture cloud([] { return Clock::UtcNow().AddDays(30).UnixMilliseconds(); });
  CloudGame game(cloud.address);
  // The points are read only after the window has been up for some frames, so whatever opening it
  // does to the track has already happened.
  const auto look = [] {
    Windows().ShowWindow("Decor/WTask");
    Game::Frames(3);
    return SaveManager::privateData().taskData->totalTaskPoint;
  };
  CHECK(look() == 0);
  SaveManager::privateData().taskData->totalTaskPoint = 50;
  SaveManager::SaveGame();
  game.Restart();
  CHECK(look() == 50);
}
