#include "events/daily/WBonus.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "events/daily/DailyRewardWindow.h"
#include "vaza/home/DecorSceneController.h"

static const Registered<WBonus> registered;

void WBonus::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("dailyRewardWindow", dailyRewardWindow);
}

void WBonus::OnFirstFrame() { dailyRewardWindow->Show(); }

void WBonus::OnButtonClick(std::string_view name) { dailyRewardWindow->OnButtonClicked(name); }

void WBonus::OnWindowClosed() {
  if (DecorSceneController* home = DecorSceneController::Find()) home->TweenInWhenAlone();
}
