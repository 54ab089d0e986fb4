#include "events/daily/WBonus.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "events/daily/DailyReward.h"
#include "events/daily/DailyRewardWindow.h"
#include "events/daily/LoginBonus.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/Settings.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/HomeButton.h"
#include "vaza/home/HomePopUp.h"

static const Registered<WBonus> registered;

void WBonus::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("dailyRewardWindow", dailyRewardWindow);
}

void WBonus::OnFirstFrame() { dailyRewardWindow->Show(); }

void WBonus::OnButtonClick(std::string_view name) { dailyRewardWindow->OnButtonClicked(name); }

// --- At home

namespace {

void Open() {
  Core::Instance()->windowManager->ShowWindow("Decor/WBonus");
  WrapperClass::LogEvent("Click Login Bonus");
}

const HomeButton button({.name = "Bonus",
                         .place = HomeButton::Left,
                         .order = 20,
                         .icon = "calendar",
                         .isWanted =
                             [] {
                               return Settings::Get().cheatActivate ||
                                      SaveManager::playerData().publicData.currentLevelPlayed >= 5;
                             },
                         .tap = &Open,
                         .label = [] { return outside->translate("bonus", "Bonus"); },
                         .badge = [] { return DailyReward::AnyRewardToClaim() ? "!" : ""; },
                         .pressedAs = "login bonus"});

void ShowDailyReward() {
  if (DailyReward::AnyRewardToClaim()) HomePopUp::Open("Decor/WBonus", WBonusData{.tabIdx = 1});
}
void ShowLoginBonus() {
  if (LoginBonus::IsDue()) HomePopUp::Open("Decor/WBonus");
}
const HomePopUp dailyRewards("daily rewards", &ShowDailyReward);
const HomePopUp loginBonus("login bonus", &ShowLoginBonus);

}  // namespace
