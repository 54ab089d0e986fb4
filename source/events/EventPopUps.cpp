// Events that come up by themselves at home.

#include "engine/RunState.h"
#include "events/AnnouncementManager.h"
#include "events/CalendarEventManager.h"
#include "events/LevelOfTheDay.h"
#include "events/MovesCollector.h"
#include "events/QuestManagerV2.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/HomePopUp.h"

namespace {

using Quest = QuestManagerV2::QuestType;

PrivateData& Player() { return SaveManager::playerData().privateData; }
bool IsVisit(int number) { return !HomePopUp::IsCalm() && *DecorSceneController::decorSessionCount == number; }

void ShowLevelOfTheDay() {
  static RunState<bool> wasShown;
  bool& isNew = Player().firstTimeUnlockLOTD;
  if (*wasShown || !(IsVisit(1) || isNew) || !outside->isServerTimeKnown()) return;
  *wasShown = LevelOfTheDay::Instance().IsWaiting() && HomePopUp::Open("Decor/WLevelOfTheDay");
  if (*wasShown) HomePopUp::NoLongerNew(isNew);
}
const HomePopUp levelOfTheDay("level of the day", &ShowLevelOfTheDay);

void ShowMovesCollector() {
  static RunState<bool> wasShown;
  if (!HomePopUp::IsCalm() && !*wasShown && outside->isServerTimeKnown() && MovesCollector::Instance().CanPopUpWindow())
    *wasShown = HomePopUp::Open("Decor/WMovesCollector", false);
}
const HomePopUp movesCollector("moves collector", &ShowMovesCollector);

void ShowQuest(Quest quest, bool& wasShown, bool& isNew, const char* window) {
  if (wasShown || (HomePopUp::IsCalm() && !isNew) || !QuestManagerV2::Instance().IsActive(quest)) return;
  wasShown = HomePopUp::Open(window);
  if (wasShown) HomePopUp::NoLongerNew(isNew);
}
void ShowCookieJar() {
  static RunState<bool> wasShown;
  ShowQuest(Quest::DivevidUzaziruvu, *wasShown, Player().firstTimeUnlockDivevidUzaziruvu, "Decor/WDiveviduzaziruvu");
}
void ShowBoosterJars() {
  static RunState<bool> wasShown;
  ShowQuest(Quest::VivuzuDedidu, *wasShown, Player().firstTimeUnlockVivuzuDedidu, "Decor/WVivuzuDedidu");
}
const HomePopUp cookieJar("cookie jar", &ShowCookieJar);
const HomePopUp boosterJars("booster jars", &ShowBoosterJars);

void ShowCalendar() {
  if (Core::Instance()->calendarEventManager->ShouldShow()) HomePopUp::Open("Decor/WCalendarEvent");
}
const HomePopUp calendar("calendar", &ShowCalendar);

// One that can't be fetched waits for the next visit.
Routine<> ShowAnnouncements() {
  AnnouncementManager& announcements = *Core::Instance()->announcementManager;
  while (announcements.ShouldShowAnyAnnouncement()) {
    announcements.ShowCurrentAnnouncement();
    co_await While([&announcements] { return announcements.IsFetching(); });
    if (!Core::Instance()->windowManager->CurrentActiveWindow()) co_return;
    co_await HomePopUp::Quiet();
  }
}
const HomePopUp announcements("announcements", &ShowAnnouncements);

}  // namespace
