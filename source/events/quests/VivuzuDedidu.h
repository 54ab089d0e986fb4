#pragma once

#include "events/quests/QuestWidget.h"

class ScrollView;

// The booster jars: a rack with a shelf for each step. Jars that were reached stand there without glass.
class VivuzuDedidu final : public QuestWidget {
 public:
  void Describe(Fields& f) override;
  Routine<> Move(bool isWon) override;
  void OnButtonClicked(std::string_view name) override;

  // Into a jar, what this step brings: none before the first.
  static void ShowBoosters(const SceneObject& jar, int step);

 protected:
  void ShowStep(int step) override;
  std::string Help() const override;

 private:
  void FillRack();
  void ScrollToPosition(int step, float seconds);
  void ShowWhereCouponsWait();

  Ref<ScrollView> scrollRect;
  Ref<SceneObject> jarTemplate, arrowGO, wheelGO;
  Ref<SceneObject> seasonalBubbleContainerRT;
  Ref<SceneObject> testing;                          // buttons
  std::vector<Ref<SceneObject>> boostersContainers;  // the jars, lowest first
  int shownStep = 0;                                 // where arrow and wheel stand
};
