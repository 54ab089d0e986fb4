/*
 * Runs a window with two pages, one for the login bonus and one for the daily rewards, and puts it
 * within reach from home. Every tab change and every claim ends in UpdateView, which sets pages,
 * title, tab colours, badges and the way out from the current state, so nothing has to be patched
 * piece by piece. The two pages do their own drawing and claiming; this window only passes button
 * names on to them. At the end stand a home button and two pop-ups that open the same window.
 */
#include "events/daily/WBonus.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "events/daily/DailyReward.h"
#include "events/daily/DailyRewardWindow.h"
#include "events/daily/LoginBonus.h"
#include "events/daily/WLoginBonus.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Settings.h"
#include "shell/windows/WindowController.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/HomeButton.h"
#include "vaza/home/HomePopUp.h"

template struct Registered<WBonus>;

void WBonus::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("titleText", titleText)("loginBonusWindow", loginBonusWindow)("dailyRewardWindow", dailyRewardWindow);
  f("windowContainer", windowContainer)("tabContainer", tabContainer);
  f("loginBonusTabBG", loginBonusTabBG)("dailyRewardTabBG", dailyRewardTabBG);
  f("loginNotification", loginNotification)("dailyNotification", dailyNotification);
  f("closeButton", closeButton);
}

// Whatever its opener asked for.
void WBonus::OnFirstFrame() {
  for (SceneObject* badge : {loginNotification.Get(), dailyNotification.Get()})
    PunchRotation(badge, 10, 0.8f).Loop(true);
  // Daily rewards go first if one can be claimed. A login bonus that is due as well gets its turn
  // through OnDailyClaimed.
  SwitchTab(DailyReward::AnyRewardToClaim() ? "dailyTab" : "loginTab");
}

void WBonus::SwitchTab(std::string_view tabName) {
  selectedTab = tabName;
  UpdateView();
}

// Without anything bought there is only the login bonus, in the middle.
void WBonus::UpdateView() {
  const bool hasTabs = !DailyReward::GetAllActiveDailyReward().empty();
  // The choice of tab counts only while there are tabs: once no daily reward is active, the login
  // page shows even if selectedTab still says "dailyTab".
  const bool isDaily = hasTabs && selectedTab == "dailyTab";
  tabContainer->SetActive(hasTabs);
  windowContainer->Rect()->anchoredPosition.x = hasTabs ? 88 : 0;
  loginBonusWindow->object->SetActive(!isDaily);
  dailyRewardWindow->object->SetActive(isDaily);
  // Called even while the daily page is in front, because Show finds the gift that is due and
  // CanClaim answers from that. Without it the badge and the close button below would go by an old
  // state.
  loginBonusWindow->Show();
  if (isDaily) dailyRewardWindow->Show();
  ShowTitle(*titleText, isDaily ? outside->translate("daily_reward", "Daily Reward")
                                : outside->translate("login_bonus", "Login Bonus"));
  constexpr Color inFront{1, 1, 1, 1}, behind{0.75f, 0.75f, 0.75f, 1};
  loginBonusTabBG->color = isDaily ? behind : inFront;
  dailyRewardTabBG->color = isDaily ? inFront : behind;
  loginNotification->SetActive(loginBonusWindow->CanClaim());
  dailyNotification->SetActive(DailyReward::AnyRewardToClaim());
  // The login page holds the player until its gift is claimed; the daily page can be left at any
  // time. The button and the back key have to follow the same rule.
  const bool canLeave = isDaily || !loginBonusWindow->CanClaim();
  closeButton->SetActive(canLeave);
  Controller()->closableByPressingBack = canLeave;
}

// Else the window would come again for the login bonus as soon as it was closed.
void WBonus::OnDailyClaimed() {
  UpdateView();
  // Waits until no daily reward is left to claim, then one more second of real time, before it
  // turns to the login page.
  if (loginBonusWindow->CanClaim() && !DailyReward::AnyRewardToClaim())
    After(this, 1, [this] { SwitchTab("loginTab"); }).RealTime();
}

void WBonus::OnButtonClick(std::string_view name) {
  if (name == "loginTab" || name == "dailyTab") return SwitchTab(name);
  if (name == "claim") {
    // The claim comes first, since UpdateView then reads the gifts afresh and can bring back the
    // close button.
    loginBonusWindow->OnClaimBonus();
    return UpdateView();
  }
  // Any name not handled above belongs to the daily page. The view is refreshed afterwards whether
  // or not something was claimed.
  dailyRewardWindow->OnButtonClicked(name);
  OnDailyClaimed();
}

// --- At home

namespace {

void Open() {
  Windows().ShowWindow("Decor/WBonus");
  WrapperClass::LogEvent("Click Login Bonus");
}

const HomeButton bonusButton(
    {.name = "Bonus",
     .place = HomeButton::Left,
     .order = 20,
     .icon = "calendar",
     .isWanted = [] { return Settings::Get().cheatActivate || SaveManager::publicData().currentLevelPlayed >= 5; },
     .tap = &Open,
     .label = [] { return outside->translate("bonus", "Bonus"); },
     .badge = [] { return DailyReward::AnyRewardToClaim() || LoginBonus::IsDue() ? "!" : ""; },
     .pressedAs = "login bonus"});

// Looks for a reward before opening, as this pop-up is registered without a condition of its own,
// unlike the login bonus below.
void ShowDailyReward() {
  if (DailyReward::AnyRewardToClaim()) HomePopUp::Open("Decor/WBonus", WBonusData{.tabIdx = 1});
}
bool IsLoginBonusDue() {
  LoginBonus::CheckLoginBonus();  // the day may be known only now
  return LoginBonus::IsDue();
}
void ShowLoginBonus() { HomePopUp::Open("Decor/WBonus"); }
const HomePopUp dailyRewards("daily rewards", &ShowDailyReward);
const HomePopUp loginBonus("login bonus", &ShowLoginBonus, &IsLoginBonusDue);

}  // namespace
