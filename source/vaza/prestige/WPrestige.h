#pragma once

#include "shell/windows/WindowBase.h"

class AllDecorPrestige;
class Button;
class PrestigeTier;
class Slider;
class Text;

// What the room gives for its furniture: gifts along a bar and, when nothing is missing, a prize for
// every look. It can't be closed before the bar has filled and all gifts that are ready were taken.
class WPrestige final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnWindowClosed() override;
  void OnButtonClick(std::string_view name) override;

  void OnRewardClick(PrestigeTier& marker);

 private:
  void ShowTiers();
  void CenterProgress();
  void ShowBonus();
  void ExplainBonus();
  int BonusPercent() const;
  void CheckCloseButton();
  void CheckAllDecor(bool withEntrance);
  void Report(int no);

  Ref<Text> description;
  Ref<SceneObject> progressPanel;
  Ref<Slider> bar;
  Ref<SceneObject> tierTemplate;
  Ref<SceneObject> bonus;
  Ref<Text> bonusText;
  Ref<AllDecorPrestige> allDecor;
  Ref<Button> closeButton;

  int room = 0;
  int canClaimCount = 0;
  bool hasFilled = false;
};
