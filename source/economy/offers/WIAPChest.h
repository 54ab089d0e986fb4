#pragma once

#include "economy/shop/IBlockClick.h"
#include "shell/windows/WindowBase.h"

class Text;

// Shows the chest that is being filled, and sells it.
class WIAPChest final : public WindowBase, public IBlockClick {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;

  Ref<Text> currentCollectedText;
  Ref<Text> buyText;
};
