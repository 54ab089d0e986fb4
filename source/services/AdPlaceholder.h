#pragma once

#include "engine/Callback.h"
#include "engine/Component.h"

class Text;

// An ad on the screen: a picture with a countdown, over everything else. It takes all taps and the
// back key, and can be closed at any time; what it pays is only for who watched it to its end.
class AdPlaceholder final : public Component {
 public:
  // None when the screen can't show one.
  static AdPlaceholder* Open(bool paysReward);

  void Describe(Fields& f) override;
  void OnFrame() override;
  void OnDestroy() override;
  void Close();

  Ref<Text> countdown;
  Callback<> watched;
  Callback<> closed;

 private:
  void Begin(bool paysReward);
  Routine<> CountDown(bool paysReward);
  void ShowSeconds(int left, bool paysReward);

  bool wasInputBlocked = false;
};
