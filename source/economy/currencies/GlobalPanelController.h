#pragma once

#include "engine/Component.h"
#include "foundation/GlobalPanelType.h"

class GlobalPanelBase;
class Text;

// A counter on the screen that shows one currency. It counts to a new balance instead of jumping.
class GlobalPanelController final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;

  GlobalPanelType type = GlobalPanelType::Money;
  Ref<Text> text;

 private:
  void CountTo(double balance);
  void Show(double amount);
  double valueDisplayed = 0;
};
