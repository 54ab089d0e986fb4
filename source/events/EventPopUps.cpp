// Events that come up by themselves at home.

#include "events/announcements/AnnouncementManager.h"
#include "events/calendar/CalendarEventManager.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/HomePopUp.h"

namespace {

// A closed door lets the calendar come up even without room; ShouldShow must agree in both cases.
void ShowCalendar() {
  CalendarEventManager& days = AdventCalendar();
  if ((HomePopUp::HasRoom() || days.IsDoorClosed()) && days.ShouldShow()) HomePopUp::Open("Decor/WCalendarEvent");
}
const HomePopUp calendar("calendar", &ShowCalendar, [] { return AdventCalendar().CurrentRewardIndex() >= 0; });

// One that can't be fetched waits for the next visit.
Routine<> ShowAnnouncements() {
  AnnouncementManager& announcements = Announcements();
  // Both questions are asked again after each window, since the one just shown may have used up
  // the room.
  while (announcements.ShouldShowAnyAnnouncement() && HomePopUp::HasRoom()) {
    announcements.ShowCurrentAnnouncement();
    co_await While([&announcements] { return announcements.IsFetching(); });
    // When the fetching ended and no window is open, there is nothing to be read, so the routine
    // ends instead of trying further announcements.
    if (!Windows().CurrentActiveWindow()) co_return;
    co_await HomePopUp::Read();
  }
}
const HomePopUp announcements("announcements", &ShowAnnouncements, [] { return Announcements().AreThere(); });

}  // namespace
