#pragma once

#include "economy/shop/IBlockClick.h"
#include "shell/windows/WindowBase.h"

class Text;

// Sells the monthly pass. Gems fall into a heap, then its benefits pop up one after the other.
class WMonthlyPassOffer final : public WindowBase, public IBlockClick {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnWindowOpen() override;
  void OnButtonClick(std::string_view name) override;

  Ref<Text> priceText;
  Ref<Text> priceBeforeText;
  Ref<Text> timeLeftText;
  Ref<SceneObject> fallingGems;
  Ref<SceneObject> gemMountain;
  std::vector<Ref<SceneObject>> rewards;
};
