/*
 * Opens the calendar at the bottom, scrolls up to today's line and then lets today's door open.
 * The end of the scroll sets isOpened, for which the door waits, and brings up the way out.
 * Closing claims today's gift if the door hasn't done so yet.
 */
#include "events/calendar/WCalendarEvent.h"

#include <algorithm>
#include <array>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/ScrollView.h"
#include "engine/Tween.h"
#include "events/calendar/CalendarEventManager.h"
#include "shell/windows/WindowController.h"

template struct Registered<WCalendarEvent>;

void WCalendarEvent::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("scrollRect", scrollRect)("backgroundCloseRT", backgroundCloseRT)("flagA", flagA)("flagB", flagB);
}

void WCalendarEvent::OnFirstFrame() {
  // Fixed at the opening, so that closing after midnight still claims the door that was shown.
  today = AdventCalendar().CurrentRewardIndex();
  backgroundCloseRT->SetActive(false);
  scrollRect->SetNormalizedPosition({0, 0});
}

// The lines count from below, 0 to 1.
float WCalendarEvent::PlaceOfToday() const {
  constexpr std::array lastDays{2, 8, 13, 17, 20, 22, 23};  // of each line
  // Finds the first line whose last day isn't before today. Day 10 falls to the line ending with
  // 13, index 2 of 0 to 6, and so to place 0.33. Without a door today the lowest line is taken.
  const auto line = std::ranges::lower_bound(lastDays, std::max(today, 0)) - lastDays.begin();
  return static_cast<float>(line) / (lastDays.size() - 1);
}

void WCalendarEvent::OnWindowOpen() { StartRoutine(ChristmasTreeAnim()); }

Routine<> WCalendarEvent::ChristmasTreeAnim() {
  for (SceneObject* flag : {flagA.Get(), flagB.Get()}) PunchScale(flag, {0.2f, 0.2f}, 0.55f, 2);
  co_await Seconds(0.35f);
  const float place = PlaceOfToday();
  co_await TweenValue(this, 0, place, 1, [this](float y) {
    scrollRect->SetNormalizedPosition({0, y});
  }).Ease(Ease::InOutSine);
  isOpened = true;
  backgroundCloseRT->SetActive(true);
}

void WCalendarEvent::OnButtonClick(std::string_view name) {
  // The close button does nothing until the scroll has ended and the way out is shown.
  if (name == "close" && backgroundCloseRT->IsActive()) CloseWithAnimation();
}

// Who doesn't wait for the door gets its gift, too.
void WCalendarEvent::CloseWithAnimation() {
  AdventCalendar().Claim(today);
  constexpr float seconds = 0.25f;
  TweenAlpha(object, 0, seconds);
  TweenAnchoredY(backgroundCloseRT, backgroundCloseRT->Rect()->Size().y / 2, seconds).OnDone(this, [this] {
    backgroundCloseRT->SetActive(false);
    Controller()->CloseWindow(false, true);
  });
}
