#pragma once

#include <string_view>

#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/RunState.h"

class Text;

// Leads the home screen: shows the next level's number and starts it.
class DecorSceneController final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnFirstFrame() override;

  // Visits of the home screen in this run, less one.
  static RunState<int> decorSessionCount;
  // Levels won in this run, plus one.
  static RunState<int> LEVEL_COMPLETED_THIS_SESSION;
  // Ads over the whole screen in this run.
  static RunState<int> interstitialAdsShowedCount;

  // The home screen's, or none in other scenes.
  static DecorSceneController* Find();

  Ref<Text> levelText;
  void OnButtonClicked(std::string_view name);

  // --- The panels around the room. Windows that need the whole screen slide them out first.
  void TweenInAllPanel() {}
  void TweenOutAllPanel(Callback<> onComplete = {}) { onComplete(); }
  // With what hangs over the furniture.
  void TweenInAllUI() {}
  void TweenOutAllUI() {}

  // The loyalty programme's button comes and goes with the player's membership.
  void UpdateLoyaltyButton() {}

  // Starts the level that was chosen.
  void PlayM3();

 private:
  void ShowLevel();
  void Play();
};
