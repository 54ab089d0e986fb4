#pragma once

#include <string>

#include "shell/windows/WindowBase.h"

class DailyRewardWindow;
class Image;
class Text;
class WLoginBonus;

struct WBonusData {
  int tabIdx = 0;  // 0 the login bonus, else the daily rewards
};

// Bonuses that come day after day, on two pages: for coming back, and what was bought for a number of days. It
// begins with what can be claimed, and there is no way around a login bonus that is due.
class WBonus final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;

  void SwitchTab(std::string_view tabName);
  void UpdateView();
  void OnDailyClaimed();

  Ref<Text> titleText;
  Ref<WLoginBonus> loginBonusWindow;
  Ref<DailyRewardWindow> dailyRewardWindow;
  Ref<SceneObject> windowContainer;
  Ref<SceneObject> tabContainer;
  Ref<Image> loginBonusTabBG, dailyRewardTabBG;
  Ref<SceneObject> loginNotification, dailyNotification;
  Ref<SceneObject> closeButton;

 private:
  std::string selectedTab = "loginTab";
};
