#pragma once

#include "shell/windows/WindowBase.h"

class Image;

// Reminds who fails again and again of a booster that the player has; it comes along to the next try.
class WUseBoosterOffer final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;  // its BoosterDataRow
  void OnButtonClick(std::string_view name) override;

  Ref<Image> icon;
};
