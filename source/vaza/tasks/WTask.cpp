/*
 * Shows the track and the tasks of the day, and lets the player claim prizes and swap tasks. The
 * window first draws the values that TaskManager remembers as last seen; OnWindowOpen then moves
 * the bars to the saved ones, and a task that was finished sends its stars to the total. Shown and
 * saved values can therefore differ for a while: drawing goes by the shown ones, claiming by the
 * saved ones. UpdateTime ticks each second and, when time is up, Exchange fades a part out,
 * changes the data and fades it in again. The end of the file puts the window on the home screen.
 */
#include "vaza/tasks/WTask.h"

#include <algorithm>

#include "economy/currencies/GemsManager.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/EnumNames.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Slider.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/CooldownManager.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "foundation/kit/Utils.h"
#include "services/WrapperClass.h"
#include "shell/widgets/RewardView.h"
#include "shell/windows/WConfirmation.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/home/HomeButton.h"
#include "vaza/home/HomePopUp.h"
#include "vaza/tasks/TaskKind.h"
#include "vaza/tasks/TaskManager.h"

template struct Registered<WTask>;

namespace {

constexpr int wholeTrack = TaskManager::CHECKPOINT.back();

TaskData& SavedTasks() { return *SaveManager::privateData().taskData; }

// Of the task at that place: what it counts, how far it is and where it ends.
struct Task {
  const TaskKind& kind;
  int progress;
  int goal;
};
// The place in the progress map is the difficulty. The kind has to be in TaskKind::All(), because
// the result of the search is used unchecked; the reference goes into that lasting table, so it
// stays good after a swap.
Task TaskAt(std::size_t difficulty) {
  const auto& [name, progress] = *(SavedTasks().dailyTasksProgress.begin() + static_cast<std::ptrdiff_t>(difficulty));
  const auto& kinds = TaskKind::All();
  const auto kind = std::find_if(kinds.begin(), kinds.end(),
                                 [&name = name](const TaskKind& kind) { return EnumName(kind.status) == name; });
  return {*kind, progress, SavedTasks().dailyTasksGoal[name]};
}

std::string TimeLeft(DateTime end) { return CooldownManager::GetCooldownTextFromTimeLeft(end - outside->now()); }

void SetBar(Slider& bar, int value, int whole) {
  bar.SetValue(static_cast<float>(value) / static_cast<float>(whole));
  // The label stops at the whole: 650 points of 630 read "630/630".
  bar.object->GetBelow<Text>()->SetText(std::to_string(std::min(value, whole)) + "/" + std::to_string(whole));
}

}  // namespace

void WTask::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("track", track)("day", day)("tasks", tasks)("prizes", prizes)("marks", marks)("total", total)("way", way);
  f("trackTime", trackTime)("dayTime", dayTime)("star", star)("hint", hint);
}

void WTask::OnFirstFrame() {
  Dialogues().DialogueActionEvent.Add(this, &WTask::OnDialogueActionTriggered);
  // Has to draw before OnWindowOpen moves the remembered values on, or there would be nothing left
  // to animate.
  UpdateView();
  // In real time, so the countdown doesn't depend on the speed of the game's clock.
  Repeat(this, 0, 1, [this] { UpdateTime(); }).RealTime();
  Tasks().anyTaskCompleted = false;
  // Whoever looks by themselves isn't shown the same once more.
  Tasks().UpdateAutoPopupData();
}

void WTask::OnWindowClosed() {
  // A window that is closed in the middle of an animation hasn't moved its marks all the way.
  // Setting them here keeps the same progress from playing again.
  Tasks().LastTotalPoint = SavedTasks().totalTaskPoint;
  for (std::size_t i = 0; i < tasks.size(); ++i) Tasks().TasksLastPoint[i] = TaskAt(i).progress;
}

// --- What is seen

void WTask::UpdateView() {
  ShowTrack(Tasks().LastTotalPoint);
  for (std::size_t i = 0; i < tasks.size(); ++i) ShowTask(i);
}

void WTask::ShowTrack(int points) {
  SetBar(*total, points, wholeTrack);
  way->SetValue(static_cast<float>(points) / wholeTrack);
  for (std::size_t i = 0; i < prizes.size(); ++i) ShowPrize(i, points);
}

void WTask::ShowPrize(std::size_t index, int points) {
  SceneObject& prize = *prizes[index];
  // Goes by the points that the bar shows, so a prize lights up when the moving bar gets to it and
  // not before.
  const bool isReached = points >= TaskManager::CHECKPOINT.at(index),
             isTaken = SavedTasks().mainTaskRewardsClaimed[index];
  const bool waits = isReached && !isTaken;
  prize.Get<Button>()->SetEnabled(waits);
  prize.Find("Plate")->Get<Image>()->color = waits ? Color{} : Color::Parse("#808080", {});
  for (const char* part : {"Glow", "Badge"}) prize.Find(part)->SetActive(waits);
  for (const char* part : {"Icon", "Amount"}) prize.Find(part)->SetActive(!isTaken);
  prize.Find("Tick")->SetActive(isTaken);
  marks[index]->Get<Image>()->sprite = Sprite::Find(isReached ? "star" : "star_inactive");

  const std::string& text = SavedTasks().mainTaskRewards[index];
  // The grand prize is a bundle with a picture of its own. Its kind is told by the start of its
  // text, so the grand prizes in TaskManager.cpp and this prefix must change together.
  if (index + 1 == prizes.size()) {
    const bool isBundle = text.starts_with("3 double_drill");
    prize.Find("Icon")->Get<Image>()->sprite = Sprite::Find(isBundle ? "headstart_bundle" : "special_bundle");
  } else {
    // Shows the first part alone, which is enough while these prizes have one part each.
    prize.Get<RewardView>()->Show(Utilities::ParseRegular(text).front());
  }
}

void WTask::ShowTask(std::size_t difficulty) {
  const Task task = TaskAt(difficulty);
  SceneObject& row = *tasks[difficulty];
  row.Find("Icon")->Get<Image>()->sprite = Sprite::Find(task.kind.icon);
  SetText(*row.Find("Task")->Get<Text>(), task.kind.Describe(task.goal, SavedTasks().randomColorsTask));
  row.Find("Points")->Get<Text>()->SetText(std::to_string(TaskManager::DAILY_TASK_POINT.at(difficulty)));
  // Goes by the real progress: a finished task can't be swapped, even while its bar still moves.
  row.Find("Swap")->SetActive(task.progress < task.goal);
  ShowProgress(difficulty, Tasks().TasksLastPoint[difficulty]);
}

// Called for each step of the animation too, so the tick and the plate change at the moment when
// the shown value reaches the goal.
void WTask::ShowProgress(std::size_t difficulty, int progress) {
  const int goal = TaskAt(difficulty).goal;
  SceneObject& row = *tasks[difficulty];
  SetBar(*row.Find("Progress")->Get<Slider>(), progress, goal);
  row.Find("Done")->SetActive(progress >= goal);
  row.Find("Plate")->Get<Image>()->sprite = Sprite::Find(progress >= goal ? "done_plate" : "inset");
}

void WTask::UpdateTime() {
  trackTime->SetText(TimeLeft(SavedTasks().mainTaskEndDate));
  SetText(*dayTime,
          Utils::FormatText(outside->translate("daily_task_reset_time", "Your 3 daily quests will reset in {0}"),
                            {TimeLeft(SavedTasks().dailyTaskEndDate)}));
  // While a part fades, the end date may still be the old one, and each tick would start another
  // exchange. An end that falls into a fade is taken up by a later tick.
  if (refreshing) return;
  // Both ends fall on midnight, so on the last day both are over at once. The track is asked
  // first, as its renewal deals the tasks as well.
  if (SavedTasks().mainTaskEndDate <= outside->now()) {
    StartRoutine(Exchange(track, [](TaskManager& manager) { manager.EndWhatIsOver(); }));
    // Fades along with the track, without a change of its own: the day was dealt anew by
    // EndWhatIsOver.
    StartRoutine(Exchange(day, nullptr));
  } else if (SavedTasks().dailyTaskEndDate <= outside->now()) {
    StartRoutine(Exchange(day, [](TaskManager& manager) { manager.ResetAllDailyTask(); }));
  }
}

// Blocks the swap buttons and the checks in UpdateTime until the part is back.
Routine<> WTask::Exchange(Ref<SceneObject> part, void (*change)(TaskManager& manager)) {
  refreshing = true;
  co_await TweenAlpha(part, 0, 0.5f).RealTime();
  // Done while the part can't be seen. Without a change the data is already new, or another
  // exchange sees to it, and the part is just drawn again.
  if (change) change(Tasks());
  UpdateView();
  co_await TweenAlpha(part, 1, 0.5f).RealTime();
  refreshing = false;
}

// --- What was done since the last look

void WTask::OnWindowOpen() {
  for (std::size_t i = 0; i < tasks.size(); ++i) {
    int& shown = Tasks().TasksLastPoint[i];
    const Task task = TaskAt(i);
    // Nothing new here. This also keeps the tick of a task that was finished earlier from playing
    // again.
    if (shown == task.progress) continue;
    TweenValue(this, static_cast<float>(shown), static_cast<float>(task.progress), 0.5f, [this, i](float progress) {
      ShowProgress(i, static_cast<int>(progress));
    }).OnDone(this, [this, i, task] {
      if (task.progress == task.goal) StartRoutine(PlayCompleteTaskAnim(i));
    });
    // Moved on at once; the animation has taken its start value already.
    shown = task.progress;
  }
}

Routine<> WTask::PlayCompleteTaskAnim(std::size_t difficulty) {
  SceneObject* tick = tasks[difficulty]->Find("Done");
  tick->SetLocalScale(2);
  co_await TweenScale(tick, 1, 0.5f).Ease(Ease::InBack);
  // One star for 5 points: 10, 15 and 25 points send 2, 3 and 5 stars.
  const int stars = TaskManager::DAILY_TASK_POINT.at(difficulty) / 5;
  for (int i = 0; i < stars; ++i) {
    SendStar(*tasks[difficulty]->Find("Star"));
    co_await Seconds(0.15f);
  }
  co_await Seconds(0.5f);
  // Through ShowTrack, so that the prizes and marks change as the bar passes their checkpoints.
  TweenValue(this, static_cast<float>(Tasks().LastTotalPoint), static_cast<float>(SavedTasks().totalTaskPoint), 1,
             [this](float points) { ShowTrack(static_cast<int>(points)); });
  Tasks().LastTotalPoint = SavedTasks().totalTaskPoint;
}

void WTask::SendStar(const SceneObject& source) {
  SceneObject* flying = star->Copy(object);
  flying->SetActive(true);
  flying->SetPosition(source.Position());
  const Vector2 target = total->object->Position();
  // Different easing for the two axes bends the way: it starts mostly up or down and ends mostly
  // sideways.
  TweenWorldX(flying, target.x, 0.5f).Ease(Ease::InSine);
  TweenWorldY(flying, target.y, 0.5f).Ease(Ease::OutSine).OnDone(this, [flying = Ref(flying)] { flying->Destroy(); });
}

// --- Buttons

void WTask::OnButtonClick(std::string_view name) {
  // The names of these buttons end in their place, as in "claim2" or "swap0". For other names the
  // number means nothing and isn't used. The name can't be empty.
  const int index = name.back() - '0';
  if (name.starts_with("claim")) ClaimReward(static_cast<std::size_t>(index));
  if (name.starts_with("swap") && !refreshing) ShowRefreshConfirmation(index);
}

void WTask::ClaimReward(std::size_t index) {
  // Asks the saved values again, because the button's state comes from what was drawn last. A
  // second click finds the prize taken.
  if (SavedTasks().totalTaskPoint < TaskManager::CHECKPOINT.at(index) || SavedTasks().mainTaskRewardsClaimed[index])
    return;
  const SaveManager::Together together;
  Dialogues().DialogueEvent("claim_task_reward");
  // Marked as taken before the prize is added, and saved after both.
  SavedTasks().mainTaskRewardsClaimed[index] = true;
  Utilities::AddRegular(Utilities::ParseRegular(SavedTasks().mainTaskRewards[index]), true, prizes[index]->Position());
  SaveManager::SaveGame();
  WrapperClass::LogEvent("Claim DailyTask Reward " + std::to_string(index));
  // Drawn with the shown points, not the saved ones, so that its mark doesn't run ahead of the
  // bar.
  ShowPrize(index, Tasks().LastTotalPoint);
  SceneObject* tick = prizes[index]->Find("Tick");
  tick->SetLocalScale(0);
  TweenScale(tick, 1, 0.5f).Ease(Ease::OutBack);
}

// At midnight another task may take its place before the answer.
void WTask::ShowRefreshConfirmation(int difficulty) {
  const auto place = static_cast<std::size_t>(difficulty);
  // Remembers the kind by its address in the table of TaskKind. If that place has another kind
  // when the answer comes, or the day is over, nothing is paid or swapped.
  const auto swap = [=, this, asked = &TaskAt(place).kind] {
    if (&TaskAt(place).kind == asked && SavedTasks().dailyTaskEndDate > outside->now()) Swap(difficulty);
  };
  const std::string text =
      outside->translate("daily_task_swap_text", "Replace this quest with another one for {0} gems?");
  Windows().ShowWindow(
      "AllScene/WConfirmation",
      WConfirmationData{.title = outside->translate("daily_task_swap_title", "Swap Quest"),
                        .description = Utils::FormatText(text, {std::to_string(TaskManager::REFRESH_COST)}),
                        .confirmAction = {this, swap}});
}

// Paid, swapped and saved before anything moves.
void WTask::Swap(int difficulty) {
  const SaveManager::Together together;
  GemsManager& gems = Gems();
  // Without enough gems nothing has changed yet, and the task stays.
  if (!gems.TrySubtract(TaskManager::REFRESH_COST, GemSpending::TaskRefresh, true, "task_refresh")) return;
  Tasks().SwapTask(difficulty);
  SaveManager::SaveGame();
  // The new task is saved already, so the row gets no change to make; UpdateView draws it while
  // the row is faded out.
  StartRoutine(Exchange(tasks[static_cast<std::size_t>(difficulty)], nullptr));
}

void WTask::OnDialogueActionTriggered(std::string action) {
  // The comparison gives the target alpha: 1 for showing, 0 for hiding.
  if (action == "show_tooltip" || action == "hide_tooltip") TweenAlpha(hint, action == "show_tooltip", 0.5f);
}

// --- At home

namespace {

// The "!" stands for a prize that can be claimed, the "Done" mark for a task finished since the
// window was last opened; they come and go independently.
const HomeButton button(
    {.name = "Tasks",
     .place = HomeButton::Below,
     .order = 10,
     .icon = "tasks",
     .isWanted = [] { return Tasks().Available(); },
     .label = [] { return outside->translate("tasks", "Tasks"); },
     .badge = [] { return Tasks().AnyRewardCanClaim() ? "!" : ""; },
     .window = "Decor/WTask",
     .pressedAs = "task",
     .model = "Tasks/HomeButton",
     .refresh = [](SceneObject& button) { button.FindBelow("Done")->SetActive(Tasks().anyTaskCompleted); }});

void ShowTasks() {
  // Opening the window calls UpdateAutoPopupData in OnFirstFrame, so the same reason doesn't bring
  // it up on the next visit.
  if (Tasks().ShouldShowWTask()) HomePopUp::Open("Decor/WTask");
}
const HomePopUp popUp("tasks", &ShowTasks);

}  // namespace
