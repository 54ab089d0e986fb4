#pragma once

#include <array>
#include <string>
#include <vector>

#include "board/Status.h"
#include "engine/Component.h"

struct TaskData;

// Three tasks a day, an easy, a medium and a hard one, which count what happens in levels and at home.
// Each finished one gives points, and these lead along a track of prizes that lasts two weeks. All that
// is saved stands in the player's TaskData.
class TaskManager final : public Component {
 public:
  static constexpr int REFRESH_COST = 15;  // gems
  static constexpr std::array DAILY_TASK_POINT{10, 15, 25};
  static constexpr std::array CHECKPOINT{0, 225, 450, 630};

  void OnCreate() override;

  // Goes on with the record's tasks, or deals some when it has none.
  void Init();
  // Deals new ones when their time is over. With a cloud only from home on: before, the device's clock may be wrong.
  void EndWhatIsOver();
  bool Available() const;
  // A new track, with new tasks.
  void StartOverTask();
  void ResetAllDailyTask();
  // Another task in place of one that runs. The caller saves.
  void SwapTask(int difficulty);

  // Counts what happened for the task that asks for it.
  void TryUpdateTaskProgress(Status status, int value);
  bool AnyRewardCanClaim();

  // --- The window that comes up by itself: once in each track, and when a task is half done or done
  bool ShouldShowWTask() const;
  void UpdateAutoPopupData();

  // --- What the window showed last; it moves from there
  std::array<int, 3> TasksLastPoint{};
  int LastTotalPoint = 0;
  // One was finished since the player looked.
  bool anyTaskCompleted = false;

 private:
  struct Task {
    Status status;
    int goal;
  };
  void PayLeft() const;
  static std::vector<std::string> GetMainTaskRewards(const std::string& previousGrandReward);
  static std::vector<Status> GetExcludeTasks(int difficulty, bool isSwap);
  static Task GetRandomTask(int difficulty, const std::vector<Status>& excluded);
  static std::vector<int> GetRandomColorTasks(Status kind);
  void DealTask(int difficulty);
  void Place(int difficulty, Task task);
  void OnTaskCompleted(std::size_t difficulty);
};

TaskManager& Tasks();
