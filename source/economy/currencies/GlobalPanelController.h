#pragma once

#include "economy/currencies/GlobalPanelBase.h"
#include "engine/Component.h"
#include "engine/Tween.h"

class Text;

// A counter on the screen that shows one currency. It counts to a new balance instead of jumping, once
// the icons that fly to it have arrived.
class GlobalPanelController : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnEnable() override;
  void OnDisable() override;

  GlobalPanelType type = GlobalPanelType::Money;
  Ref<Text> text;
  // Not covered by the dark ground of open windows.
  bool isAboveBlackBG = false;
  // It came in for one change and goes again.
  bool isTemporaryWidget = false;

  // --- Counting
  void UpdateValue();
  void UpdateValueToActualTotalValue();
  // Something will change the value in a moment: it stands still until then.
  void Hold();
  void AwaitIcon();
  void OnIconArrived();
  bool IsBusy() const { return objTweenedToThisWidget > 0 || !counting.Done(); }

  // Where a text about it hangs: below it, and clear of the buttons there. Its panel may still slide in.
  Vector2 PlaceOfTexts() const;

  // Slides out and is gone.
  void Leave();

 protected:
  double GetTotalValue() const;
  virtual float CountingTime(double from, double to) const;
  virtual void OnUpdateValue();
  double valueDisplayed = 0;

 private:
  GlobalPanelBase* Manager() const { return GlobalPanelBase::Of(type); }
  void OnCompleteUpdateValue();
  void OnBalanceChanged();
  void ShowBalance();

  Tween counting;
  Tween leaving;
  int objTweenedToThisWidget = 0;
};
