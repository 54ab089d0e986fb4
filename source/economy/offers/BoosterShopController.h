#pragma once

#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/Tween.h"

class ScrollView;
class Text;

// The panel of the booster shop. It shows one offer at a time; after three seconds the next one follows,
// unless the player drags them.
class BoosterShopController final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void TweenIn(Callback<> onComplete);
  void TweenOut(Callback<> onComplete);

  Ref<ScrollView> scrollRect;
  Ref<SceneObject> offerTemplate;
  Ref<SceneObject> indicatorTemplate;  // a dot for each offer
  Ref<Text> timeText;

 private:
  void Fill();
  void UpdateCooldown();
  Routine<> Refresh();
  int CurrentPage() const;
  void ScrollTo(int page);
  void ShowPage(int page);
  Tween Slide(float to);

  Tween sliding, scrolling, ticking;
  int autoScrollCounter = 0;
  bool isDragging = false;
  bool isShowing = false;
};
