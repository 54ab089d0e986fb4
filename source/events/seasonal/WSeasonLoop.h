#pragma once

#include "shell/windows/WindowBase.h"

// Opens when coupons are short: tells where more come from, and leads to the rooms; in the season's own to "Play".
class WSeasonLoop final : public WindowBase {
 public:
  // Once the season is over, nobody is sent for more: that is told instead.
  static void Show();
  void OnButtonClick(std::string_view name) override;
};
