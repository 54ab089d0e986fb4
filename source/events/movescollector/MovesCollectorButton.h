#pragma once

#include "engine/Tween.h"
#include "events/EventPanel.h"

class Slider;
class Text;

// Leads to the moves collector. After a won level the basket fills before the player's eyes.
class MovesCollectorButton final : public EventPanelButton {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void UpdateView() override;
  void OnButtonClick();

  // From the count before the last win to the one after it, then the time comes back.
  Routine<> AnimateProgress();

 private:
  void ProgressBarSetValue(float moves);

  Ref<SceneObject> icon;
  Ref<Text> cooldownText;
  Ref<Slider> progressSlider;
  Tween wobble;
};
