/*
 * Declares the view that lists rewards as copies of rewardTemplete and reveals them in a routine;
 * reveal holds that routine so that StopTweenReward can end it early.
 */
#pragma once

#include <vector>

#include "engine/Component.h"

class ClipPlayer;
class Text;

// The rewards of a special level, revealed one by one.
class CustomResult final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;

  void InitReward();
  ClipPlayer* PlayCustomResultAnimation();
  void StartTweenReward();
  void StopTweenReward();

  Ref<SceneObject> rewardTemplete;
  Ref<SceneObject> lightTr;
  Ref<Text> rewardText;
  Ref<Text> customResultText;

 private:
  Routine<> TweenRewardItem();
  std::vector<Ref<SceneObject>> rewardList;
  RunningRoutine reveal;
};
