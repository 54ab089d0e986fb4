/*
 * Offers boosters, lessons and the day's quest, then starts the level with what the picker holds
 * or just closes.
 */
#pragma once

#include "shell/windows/WindowBase.h"

class BoosterPicker;
class Button;
class QuestWidget;

// Stands between the play button and the level: who comes along?
class WHeadStartBooster final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnWindowOpen() override;
  void OnWindowClosed() override;
  void OnButtonClick(std::string_view name) override;

  void AudioAdClicked();
  void ShowTitle();

  Ref<Text> titleText;
  Ref<Text> messageText;
  Ref<BoosterPicker> picker;
  Ref<Button> audioAdButton;

 private:
  void BeginTest();
  void PlaceShop() const;
  void ShowAudioAd() const;
  void ShowQuest();
  static void ShowLesson();
  void ShowMovesCollector();
  void Play();

  Ref<QuestWidget> quest;
  // Stays true from the first accepted button on, so a second press, lessons and the delayed event
  // window are refused.
  bool blockClick = false;
};
