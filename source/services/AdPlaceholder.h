#pragma once

#include "engine/Callback.h"
#include "engine/Component.h"

class Text;

// An ad on the screen: a picture with a countdown. It can be closed at any time; what it pays is only
// for whoever watched it to its end. One that pays nothing closes by itself then.
class AdPlaceholder final : public Component {
 public:
  // None when the screen can't show one.
  static AdPlaceholder* Open(bool paysReward);

  void Describe(Fields& f) override;
  void OnCreate() override;
  void Close();

  Ref<Text> countdown;
  Callback<> watched;
  Callback<> closed;

 private:
  Routine<> CountDown(bool paysReward);
  void ShowSeconds(int left, bool paysReward);
};
