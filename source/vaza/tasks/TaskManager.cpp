/*
 * Deals the daily tasks, counts game events towards them and keeps the track of prizes going.
 * Everything works on the one saved TaskData: Init checks or creates it, EndWhatIsOver replaces
 * the day or the whole track when its time is up, and TryUpdateTaskProgress listens to GameStatus
 * and adds to the matching task. A task's place in the progress map is its difficulty, and the
 * goals, the histories, the pop-up flags and TasksLastPoint follow the same places, so whatever
 * changes a task has to keep that order. The Feature at the end ties this to home visits and to a
 * replaced record.
 */
#include "vaza/tasks/TaskManager.h"

#include <algorithm>

#include "backend/cloud/BackendManager.h"
#include "board/GameStatus.h"
#include "board/SessionInfo.h"
#include "engine/Classes.h"
#include "engine/EnumNames.h"
#include "engine/Log.h"
#include "engine/Random.h"
#include "events/LatePrizes.h"
#include "events/daily/FortuneWheel.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/Feature.h"
#include "vaza/home/HomeButton.h"
#include "vaza/tasks/TaskKind.h"

template struct Registered<TaskManager>;

TaskManager& Tasks() { return *Core::Instance()->taskManager; }

namespace {

constexpr int levelToUnlock = 10;
constexpr int trackDays = 14;
constexpr int difficulties = 3;
// The shares of a goal at which the window comes up: half done and done.
constexpr std::array popUpPercents{50, 100};

// Among which each checkpoint's prize is drawn. The grand prizes take turns.
const std::vector<std::vector<std::string>> rewards{
    {"100 money"},
    {"3 double_drill", "3 double_bomb", "3 double_battery"},
    {"60 infinite_life", "30 infinite_drill", "30 infinite_bomb", "30 infinite_battery"},
    {"3 double_drill|3 double_bomb|3 double_battery",
     "120 infinite_life,60 infinite_drill,45 infinite_bomb,45 infinite_battery|2 booster"},
};

// The first two days of a track: by day, then by difficulty.
constexpr Status firstTasks[][difficulties]{
    {Status::destroy_tile_any, Status::use_moves, Status::destroy_tile_random_1},
    {Status::earn_moves, Status::destroy_tile_random_2, Status::complete_level},
};

// Too much alike for the same day.
const std::vector<std::vector<Status>> alike{
    {Status::destroy_tile_random_1, Status::destroy_tile_random_2, Status::destroy_tile_random_3},
    {Status::generate_power_up, Status::destroy_power_up, Status::generate_drill, Status::generate_bomb},
};

std::optional<TaskData>& Saved() { return SaveManager::privateData().taskData; }

// An unknown name gives destroy_tile_any, so whoever has to tell the two apart compares the name
// again, as IsDayWhole does.
Status StatusOf(const std::string& name) {
  for (const auto [number, member] : EnumMembers<Status>())
    if (member == name) return static_cast<Status>(number);
  return Status::destroy_tile_any;
}

bool Contains(const std::vector<Status>& list, Status status) {
  return std::find(list.begin(), list.end(), status) != list.end();
}
// Keeps doubles out, because GetExcludeTasks compares the length of its list with the number of
// kinds.
void AddNew(std::vector<Status>& list, Status status) {
  if (!Contains(list, status)) list.push_back(status);
}

// The first group of alike is the one with colours, so its position in that list matters.
bool AsksForColors(Status status) { return Contains(alike[0], status); }

int GoalOf(Status status, int difficulty) {
  for (const TaskKind& kind : TaskKind::All())
    if (kind.status == status) return kind.goals[static_cast<std::size_t>(difficulty)];
  return 0;
}

// A record that comes from elsewhere may lack parts, or have tasks that this version doesn't know.
bool IsDayWhole(const TaskData& tasks) {
  for (const std::size_t count :
       {tasks.dailyTasksProgress.size(), tasks.dailyTasksGoal.size(), tasks.shownTasks.size(),
        tasks.shownRefreshTasks.size(), tasks.alreadyShowAutoPopUpReachPercentWTaskList.size()})
    if (count != difficulties) return false;
  // StatusOf hides an unknown name behind destroy_tile_any, and the way back through EnumName
  // shows it. A goal of 0 means that the status is in no TaskKind.
  return std::ranges::all_of(tasks.dailyTasksProgress, [&](const auto& task) {
    const Status status = StatusOf(task.first);
    return EnumName(status) == task.first && GoalOf(status, 0) > 0 && tasks.dailyTasksGoal.contains(task.first);
  });
}

// The place says how hard a task is, but the cloud gives maps back in the order of their names. What was dealt last at
// a place stands there.
void PutInPlace(OrderedMap<std::string, int>& tasks, const std::vector<std::vector<int>>& dealt) {
  OrderedMap<std::string, int> ordered;
  for (const std::vector<int>& each : dealt) {
    // The last entry of each history is the task that runs at that place now, as Place adds it
    // there.
    const std::string name(each.empty() ? "" : EnumName(static_cast<Status>(each.back())));
    if (tasks.contains(name)) ordered[name] = tasks[name];
  }
  // If a task is missing from the histories, the sizes differ and the map stays as it was; a wrong
  // order is better than a lost task.
  if (ordered.size() == tasks.size()) tasks = ordered;
}

// The entry at that place becomes another one; the others keep theirs.
void ReplaceAt(OrderedMap<std::string, int>& map, int place, const std::string& key, int value) {
  // The copy's size serves as the current place: with a, b, c and place 1, the new key is written
  // when the copy holds a, and b is left out.
  OrderedMap<std::string, int> changed;
  for (const auto& [oldKey, oldValue] : map) {
    if (static_cast<int>(changed.size()) == place)
      changed[key] = value;
    else
      changed[oldKey] = oldValue;
  }
  // While a day is being dealt, the place is just past the end, and the entry is appended.
  if (static_cast<int>(changed.size()) == place) changed[key] = value;
  map = changed;
}

// Of each task, whether that share of its goal is reached.
template <class Visit>
void ForEachPercent(TaskData& tasks, const Visit& visit) {
  std::size_t difficulty = 0;
  for (const auto& [name, progress] : tasks.dailyTasksProgress) {
    const int goal = tasks.dailyTasksGoal[name];
    auto& shown = tasks.alreadyShowAutoPopUpReachPercentWTaskList.at(difficulty++);
    // Whole percents, cut: with a goal of 15, a progress of 7 gives 46 and isn't half yet, 8 gives
    // 53 and is. The goal is tested first because it divides.
    for (const int percent : popUpPercents) visit(goal > 0 && progress * 100 / goal >= percent, shown[percent]);
  }
}

}  // namespace

void TaskManager::OnCreate() { GameStatus::Instance().OnGameStatusAdd.Add(this, &TaskManager::TryUpdateTaskProgress); }

bool TaskManager::Available() const { return SaveManager::publicData().currentLevelPlayed >= levelToUnlock; }

// --- Tracks and days

void TaskManager::Init() {
  auto& tasks = Saved();
  // A record with fewer prizes than the table has rows can't be read by checkpoint, so it gives
  // way to a new track.
  if (!tasks || tasks->mainTaskRewards.size() < rewards.size() ||
      tasks->mainTaskRewardsClaimed.size() < rewards.size()) {
    StartOverTask();
  } else {
    // What the record already holds counts as seen, so the window doesn't play it as new progress.
    LastTotalPoint = tasks->totalTaskPoint;
    // This comes before the loop below, which relies on there being no more than three tasks.
    if (!IsDayWhole(*tasks)) ResetAllDailyTask();
    PutInPlace(tasks->dailyTasksProgress, tasks->shownRefreshTasks);
    PutInPlace(tasks->dailyTasksGoal, tasks->shownRefreshTasks);
    std::size_t difficulty = 0;
    for (const auto& [name, progress] : tasks->dailyTasksProgress) TasksLastPoint.at(difficulty++) = progress;
  }
  if (!BackendManager::IsUsed()) EndWhatIsOver();
}

void TaskManager::EndWhatIsOver() {
  const DateTime now = outside->now();
  TaskData& tasks = *Saved();
  // It may have been set while the clock was ahead. The track's end is put right by Periods.
  tasks.dailyTaskEndDate = std::min(tasks.dailyTaskEndDate, now.Date().AddDays(1));
  // The track goes first: StartOverTask also deals a new day, so the day needs no look of its own
  // afterwards.
  if (tasks.mainTaskEndDate <= now) {
    const SaveManager::Together together;
    // The first checkpoint is at 0 points, so without this condition a player who hasn't unlocked
    // the tasks would be paid its prize at the end of a track.
    if (Available()) PayLeft();
    return StartOverTask();
  }
  if (tasks.dailyTaskEndDate <= now) ResetAllDailyTask();
}

// Prizes that were reached and not taken: the track may end in a level, or while the player is away.
void TaskManager::PayLeft() const {
  const TaskData& tasks = *Saved();
  for (std::size_t i = 0; i < CHECKPOINT.size(); ++i)
    if (tasks.totalTaskPoint >= CHECKPOINT[i] && !tasks.mainTaskRewardsClaimed.at(i))
      LatePrizes::Pay(Utilities::ParseRegular(tasks.mainTaskRewards[i]), {.freeCollectionType = "daily_task_reward"});
}

void TaskManager::StartOverTask() {
  const bool hasPrevious = Saved() && Saved()->mainTaskRewards.size() >= rewards.size();
  // Read before the record is replaced, since the new grand prize depends on the old one.
  const std::string previousGrandReward = hasPrevious ? Saved()->mainTaskRewards.back() : "";
  TaskData tasks;
  tasks.mainTaskRewards = GetMainTaskRewards(previousGrandReward);
  // Counted from midnight at the start of today, so the track ends at a midnight and its first day
  // is shorter than the others.
  tasks.mainTaskEndDate = outside->now().Date().AddDays(trackDays);
  tasks.shownTasks.resize(difficulties);
  tasks.mainTaskRewardsClaimed.resize(rewards.size());
  Saved() = tasks;
  LastTotalPoint = 0;
  ResetAllDailyTask();
}

std::vector<std::string> TaskManager::GetMainTaskRewards(const std::string& previousGrandReward) {
  std::vector<std::string> drawn;
  // One prize for each checkpoint, in the order of CHECKPOINT; both lists need the same length.
  for (const std::vector<std::string>& choices : rewards) drawn.push_back(Random::Choice(choices));
  // There are two grand prizes, so the first that differs from the previous one is the other. The
  // search needs at least two different entries in that row.
  if (!previousGrandReward.empty())
    drawn.back() = *std::find_if(rewards.back().begin(), rewards.back().end(),
                                 [&](const std::string& choice) { return choice != previousGrandReward; });
  return drawn;
}

void TaskManager::ResetAllDailyTask() {
  TaskData& tasks = *Saved();
  tasks.dailyTasksGoal.clear();
  tasks.dailyTasksProgress.clear();
  tasks.randomColorsTask.clear();
  tasks.dailyTaskRefreshUsed = 0;
  // The history of the track stays, while that of the day starts empty in the next line.
  tasks.shownTasks.resize(difficulties);
  tasks.shownRefreshTasks.assign(difficulties, {});
  tasks.alreadyShowAutoPopUpReachPercentWTaskList.assign(difficulties, {});
  // A day that is dealt again before its end, because its record was broken, keeps that end.
  if (tasks.dailyTaskEndDate <= outside->now()) tasks.dailyTaskEndDate = outside->now().Date().AddDays(1);
  // From easy to hard: Place appends in this order, and each draw sees the tasks dealt before it.
  for (int difficulty = 0; difficulty < difficulties; ++difficulty) DealTask(difficulty);
  // Raised after dealing, because DealTask uses the count as the day's index: the first day of a
  // track reads 0.
  ++tasks.refreshDailyTasksCount;
  SaveManager::SaveGame();
}

// --- One task

void TaskManager::DealTask(int difficulty) {
  TaskData& tasks = *Saved();
  const auto day = static_cast<std::size_t>(tasks.refreshDailyTasksCount);
  const bool isFixed = day < std::size(firstTasks);
  const Task task = isFixed ? Task{firstTasks[day][difficulty], GoalOf(firstTasks[day][difficulty], difficulty)}
                            : GetRandomTask(difficulty, GetExcludeTasks(difficulty, false));
  // Only dealt tasks enter the track's history; tasks from a swap go into the day's history alone,
  // through Place.
  tasks.shownTasks[static_cast<std::size_t>(difficulty)].push_back(static_cast<int>(task.status));
  Place(difficulty, task);
}

void TaskManager::SwapTask(int difficulty) {
  TaskData& tasks = *Saved();
  // A copy of the name, taken while the entry is still there; Place writes another one over it.
  const std::string replaced = (tasks.dailyTasksProgress.begin() + difficulty)->first;
  std::vector<Status> excluded = GetExcludeTasks(difficulty, true);
  AddNew(excluded, StatusOf(replaced));  // nobody pays for the same again
  const Task task = GetRandomTask(difficulty, excluded);
  ++tasks.dailyTaskRefreshUsed;
  WrapperClass::LogEvent("Refresh Task", {{"id", replaced}});
  // The colours belong to the replaced task. They go before Place, which may draw new ones for the
  // next task.
  if (AsksForColors(StatusOf(replaced))) tasks.randomColorsTask.clear();
  Place(difficulty, task);
}

void TaskManager::Place(int difficulty, Task task) {
  TaskData& tasks = *Saved();
  const std::string name(EnumName(task.status));
  const auto index = static_cast<std::size_t>(difficulty);
  // There is one list of colours for the whole day. That is enough because the tasks with colours
  // exclude each other through alike.
  if (AsksForColors(task.status)) tasks.randomColorsTask = GetRandomColorTasks(task.status);
  ReplaceAt(tasks.dailyTasksProgress, difficulty, name, 0);
  ReplaceAt(tasks.dailyTasksGoal, difficulty, name, task.goal);
  tasks.shownRefreshTasks[index].push_back(static_cast<int>(task.status));
  // The new task starts from nothing, so its half and its end can bring up the window again.
  for (const int percent : popUpPercents) tasks.alreadyShowAutoPopUpReachPercentWTaskList[index][percent] = false;
  TasksLastPoint[index] = 0;
}

// What would be twice there, or too much alike, and what the player had before: at this difficulty in
// the track, or for a swap on this day.
std::vector<Status> TaskManager::GetExcludeTasks(int difficulty, bool isSwap) {
  TaskData& tasks = *Saved();
  std::vector<Status> excluded;
  // The wheel can't be asked for before the player has it.
  if (SaveManager::publicData().currentLevelPlayed < FortuneWheel::levelToUnlock)
    excluded.push_back(Status::spin_fortune_wheel);
  int place = 0;
  // A new deal counts what was placed today so far. A swap leaves out its own place, so that a
  // task much like the replaced one may follow it.
  for (const auto& [name, progress] : tasks.dailyTasksProgress)
    if (!isSwap || place++ != difficulty) excluded.push_back(StatusOf(name));
  // One member bars its whole group: with generate_drill at another place, generate_power_up,
  // destroy_power_up and generate_bomb are out too.
  for (const std::vector<Status>& group : alike)
    if (std::any_of(group.begin(), group.end(), [&](Status status) { return Contains(excluded, status); }))
      for (const Status status : group) AddNew(excluded, status);

  // Kept apart from the history, because these rules still hold when the history is forgotten
  // below.
  const std::vector<Status> today = excluded;
  auto& shown = (isSwap ? tasks.shownRefreshTasks : tasks.shownTasks)[static_cast<std::size_t>(difficulty)];
  for (const int status : shown) AddNew(excluded, static_cast<Status>(status));
  if (excluded.size() < TaskKind::All().size()) return excluded;

  // All were there: they come again, but for the one that was dealt last.
  Log::Warning("[TaskManager] reset shown refresh tasks with difficulty " + std::to_string(difficulty));
  // After swaps this dealt task may not be the one that runs now, which is why SwapTask excludes
  // the running one itself.
  shown = {tasks.shownTasks[static_cast<std::size_t>(difficulty)].back()};
  excluded = today;
  AddNew(excluded, static_cast<Status>(shown.front()));
  return excluded;
}

TaskManager::Task TaskManager::GetRandomTask(int difficulty, const std::vector<Status>& excluded) {
  std::vector<Status> candidates;
  for (const TaskKind& kind : TaskKind::All())
    if (!Contains(excluded, kind.status)) candidates.push_back(kind.status);
  // The draw needs at least one candidate; GetExcludeTasks shortens the history when it would
  // leave none.
  const Status status = Random::Choice(candidates);
  return {status, GoalOf(status, difficulty)};
}

std::vector<int> TaskManager::GetRandomColorTasks(Status kind) {
  // Relies on the three colour tasks being neighbours in Status: destroy_tile_random_3 is two
  // after the first, which gives 1 + 2 = 3 colours.
  const int count = 1 + static_cast<int>(kind) - static_cast<int>(Status::destroy_tile_random_1);
  std::vector<int> colors;
  for (int status = static_cast<int>(Status::destroy_tile_red); status <= static_cast<int>(Status::destroy_tile_cyan);
       ++status)
    colors.push_back(status);
  // Shuffling and cutting gives colours without doubles.
  Random::Shuffle(colors);
  colors.resize(static_cast<std::size_t>(count));
  return colors;
}

// --- Counting

void TaskManager::TryUpdateTaskProgress(Status status, int value) {
  if (!Available()) return;
  TaskData& tasks = *Saved();
  const auto& colors = tasks.randomColorsTask;
  // A tile of an asked colour has its own status, not the task's, so it is matched with the task
  // that asks for colours; everything else is matched by name.
  const bool isAskedColor = std::find(colors.begin(), colors.end(), static_cast<int>(status)) != colors.end();
  const auto task = std::find_if(tasks.dailyTasksProgress.begin(), tasks.dailyTasksProgress.end(), [&](auto& entry) {
    return isAskedColor ? AsksForColors(StatusOf(entry.first)) : entry.first == EnumName(status);
  });
  if (task == tasks.dailyTasksProgress.end()) return;
  const int goal = tasks.dailyTasksGoal[task->first];
  // A full task takes nothing more, so its points are given once.
  if (task->second >= goal) return;
  // Power-ups that the board makes by itself don't count.
  const bool isMade = status <= Status::generate_battery;
  if (isMade && SessionInfo::IsIn(PlayingMode::Gravity)) return;
  // Cut at the goal: 95 of 100 and 10 more give 100. The test for equality in the next line
  // depends on it.
  task->second = std::min(task->second + value, goal);
  if (task->second == goal) OnTaskCompleted(static_cast<std::size_t>(task - tasks.dailyTasksProgress.begin()));
}

void TaskManager::OnTaskCompleted(std::size_t difficulty) {
  TaskData& tasks = *Saved();
  // A full day gives 10 + 15 + 25 = 50 points. Twelve days make 600, so the last checkpoint at 630
  // needs tasks of a thirteenth day.
  tasks.totalTaskPoint += DAILY_TASK_POINT.at(difficulty);
  // Set before the refresh, because the home button reads it for its "Done" mark.
  anyTaskCompleted = true;
  HomeButton::RefreshAll();
  const bool isAllDone =
      std::all_of(tasks.dailyTasksProgress.begin(), tasks.dailyTasksProgress.end(),
                  [&](const auto& entry) { return entry.second >= tasks.dailyTasksGoal[entry.first]; });
  if (isAllDone) WrapperClass::LogEvent("Complete All DailyTasks");
}

bool TaskManager::AnyRewardCanClaim() {
  if (!Saved()) StartOverTask();
  // The first checkpoint is at 0, so a new track has a prize waiting at once.
  for (std::size_t i = 0; i < CHECKPOINT.size(); ++i)
    if (Saved()->totalTaskPoint >= CHECKPOINT[i] && !Saved()->mainTaskRewardsClaimed.at(i)) return true;
  return false;
}

// --- The window that comes up by itself

bool TaskManager::ShouldShowWTask() const {
  if (!Available()) return false;
  bool isDue = !Saved()->alreadyShowAutoPopupWTask;
  ForEachPercent(*Saved(), [&](bool isReached, bool& isShown) { isDue |= isReached && !isShown; });
  return isDue;
}

void TaskManager::UpdateAutoPopupData() {
  Saved()->alreadyShowAutoPopupWTask = true;
  // Flags are set and not taken back here: a share that isn't reached yet stays open and can bring
  // up the window later.
  ForEachPercent(*Saved(), [](bool isReached, bool& isShown) { isShown |= isReached; });
  SaveManager::SaveGame();
}

// A record that was replaced goes through Init again, because the marks in memory still belong to
// the old one.
static const Feature tasksFeature("tasks", {.onHomeVisit = [] { Tasks().EndWhatIsOver(); },
                                            .onRecordReplaced = [] { Tasks().Init(); }});
