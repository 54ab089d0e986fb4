#pragma once

#include <string>
#include <vector>

#include "engine/DateTime.h"
#include "engine/OrderedMap.h"

class Fields;

// The player's daily tasks and the track that their points climb. Tasks are counted by the board's
// statistics: in maps by name, in lists by number.
struct TaskData {
  OrderedMap<std::string, int> dailyTasksProgress;  // from easy to hard
  DateTime dailyTaskEndDate;
  int totalTaskPoint = 0;
  DateTime mainTaskEndDate;
  std::vector<std::string> mainTaskRewards;
  OrderedMap<std::string, int> dailyTasksGoal;  // same keys in the same order as the progress
  int dailyTaskRefreshUsed = 0;
  std::vector<int> randomColorsTask;
  std::vector<bool> mainTaskRewardsClaimed;
  std::vector<std::vector<int>> shownTasks;         // for each difficulty
  std::vector<std::vector<int>> shownRefreshTasks;  // for each difficulty
  int refreshDailyTasksCount = 0;
  bool alreadyShowAutoPopupWTask = false;
  std::vector<OrderedMap<int, bool>> alreadyShowAutoPopUpReachPercentWTaskList;  // for each difficulty

  void Describe(Fields& f);
};
