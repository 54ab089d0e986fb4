#pragma once

#include <vector>

#include "shell/windows/WindowBase.h"

class Button;
class Image;

// Today's special level: what it gives, and how many tries are left.
class WLevelOfTheDay final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;

 private:
  void ShowDay();
  void UpdateView();
  void ShowLosses(bool isLastNew);
  Routine<> LoseAnim(Ref<SceneObject> mark);
  void Play();
  void OfferAd();
  void AdsGranted();
  void LookAtDay(int step);

  Ref<SceneObject> rewardItemTemplate, rechargeInfo, lockIcon;
  std::vector<Ref<SceneObject>> loseIconList;
  Ref<Text> timeLeftText;
  Ref<Button> playButton, adsButton;
  Ref<Image> characterImage;
  Ref<Text> cheatElementText;  // which day's level it is, between the buttons of testers
  int shownRewards = 0;
};
