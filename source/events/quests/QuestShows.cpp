// How the weekdays' quests take part in won levels and at home.

#include "board/SessionInfo.h"
#include "engine/SceneObject.h"
#include "events/quests/QuestWidget.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/SaveManager.h"
#include "session/FieldAssistant.h"
#include "session/FieldEvents.h"
#include "shell/Feature.h"
#include "vaza/home/HomePopUp.h"

namespace {

using Quest = QuestManagerV2::QuestType;

QuestManagerV2& Quests() { return QuestManagerV2::Instance(); }

// The last step brings the season's coupons, too, once a day.
void ClaimCoupons(Quest quest) {
  SeasonalManager& season = Season();
  const bool isRack = quest == Quest::VivuzuDedidu;
  if (Quests().CurrentStep(quest) < QuestManagerV2::TotalStep(quest) - 1 ||
      !season.TryClaimReward(isRack ? "monday" : "whoopee", false))
    return;
  SessionInfo::current->totalCouponEarned +=
      isRack ? SeasonalManager::MONDAY_FUNDAY_REWARD : SeasonalManager::WHOOPEE_WEDNESDAY_REWARD;
}

// The one that counted the won level. Who reaches a quest's level by it takes part from the next one on.
RunState<std::optional<Quest>> played;

void NoteWin() {
  const std::optional<Quest> quest = Quests().CurrentQuestType();
  *played = quest && Quests().IsActive(*quest) ? quest : std::nullopt;
  Quests().UpdateQuestStatus(1);
  if (*played) ClaimCoupons(**played);
}

Routine<> ShowWin() {
  const FieldEvents* events = FieldAssistant::main ? FieldAssistant::main->events.Get() : nullptr;
  if (!*played || !events) co_return;
  FieldEvents::TakePersonsPlace();
  const Ref<QuestWidget> widget = QuestWidget::Make(**played, events->PrizePlace());
  widget->Show(false);
  co_await widget->Move(true);
}

bool IsStepLost() {
  return Quests().CurrentStep(Quest::DivevidUzaziruvu) >= 1 || Quests().CurrentStep(Quest::VivuzuDedidu) >= 1;
}
const Feature questShows("quests", {.beforeWinCounts = &NoteWin, .showWin = &ShowWin, .isLostWithLevel = &IsStepLost});

// --- They come up by themselves at home

void ShowQuest(bool& wasShown, bool& isNew, const char* window) {
  if (wasShown || (HomePopUp::IsCalm() && !isNew)) return;
  wasShown = HomePopUp::Open(window);
  if (wasShown) HomePopUp::NoLongerNew(isNew);
}
void ShowCookieJar() {
  static RunState<bool> wasShown;
  ShowQuest(*wasShown, SaveManager::privateData().firstTimeUnlockDivevidUzaziruvu, "Decor/WDiveviduzaziruvu");
}
void ShowBoosterJars() {
  static RunState<bool> wasShown;
  ShowQuest(*wasShown, SaveManager::privateData().firstTimeUnlockVivuzuDedidu, "Decor/WVivuzuDedidu");
}
const HomePopUp cookieJar("cookie jar", &ShowCookieJar, [] { return Quests().IsActive(Quest::DivevidUzaziruvu); });
const HomePopUp boosterJars("booster jars", &ShowBoosterJars, [] { return Quests().IsActive(Quest::VivuzuDedidu); });

}  // namespace
