/*
 * Hands the daily tasks and the main track to Fields under the keys a to n. The two end dates pass
 * Json::milliseconds; the rest go without a format.
 */
#include "foundation/TaskData.h"

#include "engine/Fields.h"
#include "engine/Json.h"

void TaskData::Describe(Fields& f) {
  f("a", dailyTasksProgress)("b", dailyTaskEndDate, Json::milliseconds)("c", totalTaskPoint);
  f("d", mainTaskEndDate, Json::milliseconds)("e", mainTaskRewards)("f", dailyTasksGoal)("g", dailyTaskRefreshUsed);
  f("h", randomColorsTask)("i", mainTaskRewardsClaimed)("j", shownTasks)("k", shownRefreshTasks);
  f("l", refreshDailyTasksCount)("m", alreadyShowAutoPopupWTask)("n", alreadyShowAutoPopUpReachPercentWTaskList);
}
