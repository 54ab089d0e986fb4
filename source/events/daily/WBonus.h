#pragma once

#include "shell/windows/WindowBase.h"

class DailyRewardWindow;

struct WBonusData {
  int tabIdx = 0;  // 0 the login bonus, else the daily rewards
};

// Bonuses that come day after day. The login bonus isn't given yet, so it shows the daily rewards.
class WBonus final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;

  Ref<DailyRewardWindow> dailyRewardWindow;
};
