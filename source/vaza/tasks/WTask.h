#pragma once

#include <string>
#include <vector>

#include "shell/windows/WindowBase.h"

class Slider;
class TaskManager;

// Shows the day's tasks and the track of prizes. What was done since the last look moves before the
// player's eyes; prizes that were reached can be taken, and a task can be swapped for gems.
class WTask final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnWindowOpen() override;
  void OnWindowClosed() override;
  void OnButtonClick(std::string_view name) override;

 private:
  // --- What is seen
  void UpdateView();
  void ShowTrack(int points);
  void ShowPrize(std::size_t index, int points);
  void ShowTask(std::size_t difficulty);
  void ShowProgress(std::size_t difficulty, int progress);
  void UpdateTime();
  // Something changes while it can't be seen.
  Routine<> Exchange(Ref<SceneObject> part, void (*change)(TaskManager& manager));

  // --- A finished task
  Routine<> PlayCompleteTaskAnim(std::size_t difficulty);
  void SendStar(const SceneObject& source);

  // --- Buttons
  void ClaimReward(std::size_t index);
  void ShowRefreshConfirmation(int difficulty);
  void Swap(int difficulty);
  void OnDialogueActionTriggered(std::string action);

  Ref<SceneObject> track, day;
  std::vector<Ref<SceneObject>> tasks, prizes, marks;
  Ref<Slider> total, way;
  Ref<Text> trackTime, dayTime;
  Ref<SceneObject> star, hint;
  bool refreshing = false;
};
