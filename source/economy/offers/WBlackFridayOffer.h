#pragma once

#include "shell/windows/WindowBase.h"

class Text;

// Tells of the one-day sale and leads to the shop.
class WBlackFridayOffer final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;

  Ref<Text> timeLeftText;
  Ref<Text> special1Disc, special2Disc, special3Disc;
};
