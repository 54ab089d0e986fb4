#pragma once

#include "shell/windows/WindowBase.h"

class Text;
struct ShopDataRow;

// The bought chest springs open over the home. Its gems are given when the player takes them.
class WIAPChestOpen final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;

  Ref<Text> amountText;

 private:
  const ShopDataRow* chest = nullptr;
};
