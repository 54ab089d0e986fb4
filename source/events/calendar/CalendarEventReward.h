#pragma once

#include "engine/Component.h"

class Image;
class Text;
class WCalendarEvent;

// A door of the advent calendar. Today's opens by itself and gives its gift; one that was missed stands open, too.
// Its number comes from the name of its object: "Reward_1" is the first.
class CalendarEventReward final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnBonusClicked();

  Ref<Image> reward;
  Ref<Text> reward_TMP;
  Ref<SceneObject> cover;
  Ref<SceneObject> openedCover;
  Ref<SceneObject> lighting;
  Ref<SceneObject> claimedImage;
  Ref<SceneObject> adsButton;

 private:
  int Day() const;  // from 0
  void SetReward();
  void SetPassedRewardImage();
  Routine<> ClaimReward();
  void OfferBonus();
  void OnRewardGranted();
  Routine<> ShowBonus();
};
