/*
 * Draws one door of the calendar and runs today's. On the first frame each door compares its own
 * number with today's index and looks passed, current or still closed. Today's door waits for the
 * window to finish scrolling, plays its clip, claims the gift and then offers the bonus film. The
 * claims themselves are kept by the calendar's manager.
 */
#include "events/calendar/CalendarEventReward.h"

#include <string>

#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "events/calendar/CalendarEventManager.h"
#include "events/calendar/WCalendarEvent.h"
#include "foundation/DataTexts.h"
#include "foundation/Rewards.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"

template struct Registered<CalendarEventReward>;

void CalendarEventReward::Describe(Fields& f) {
  f("reward", reward)("reward_TMP", reward_TMP)("cover", cover)("openedCover", openedCover)("lighting", lighting);
  f("claimedImage", claimedImage)("adsButton", adsButton);
  f.Operation<&CalendarEventReward::OnBonusClicked>("OnBonusClicked", this);
}

// The sizeof counts the closing zero, hence the first -1; the last one makes days start at 0.
// "Reward_12" is day 11.
int CalendarEventReward::Day() const { return Utilities::ParseNumber(object->name.substr(sizeof "Reward_" - 1)) - 1; }

void CalendarEventReward::OnFirstFrame() {
  // Without a door today this is -1, which matches no door and lies before all of them, so none
  // looks passed or opens.
  const int today = AdventCalendar().CurrentRewardIndex();
  cover->GetBelow<Text>()->SetText(std::to_string(Day() + 1));
  SetReward();
  if (Day() < today) SetPassedRewardImage();
  if (Day() != today) return;
  lighting->SetActive(true);
  cover->Get<Image>()->sprite = Sprite::Find("advent_door_today");
  StartRoutine(ClaimReward());
}

void CalendarEventReward::SetReward() {
  // Only the first part of a gift is pictured, while a claim pays all its parts.
  const RegularData gift = AdventCalendar().Reward(Day()).front();
  reward->sprite = Core::Instance()->PictureOf(gift.texture);
  reward_TMP->SetText(gift.amountString);
}

void CalendarEventReward::SetPassedRewardImage() {
  cover->SetActive(false);
  openedCover->SetActive(true);
  reward_TMP->object->SetActive(false);
  reward->color.a = 0.55f;
  reward->object->SetLocalScale(0.7f);
  reward->object->SetLocalPosition({6, -14});
  // A passed door stands open either way; this mark alone tells a taken gift from a missed one.
  claimedImage->SetActive(AdventCalendar().IsClaimed(Day()));
}

Routine<> CalendarEventReward::ClaimReward() {
  // Reopening the calendar on the same day shows the door open at once, without the clip.
  if (AdventCalendar().IsClaimed(Day())) {
    cover->SetActive(false);
    openedCover->SetActive(true);
  } else {
    // Before that, the scrolling may not have reached this door, and its clip would play unseen.
    co_await Until([this] { return object->GetAbove<WCalendarEvent>()->isOpened; });
    ClipPlayer& door = *object->Get<ClipPlayer>();
    door.Play("OpenDoor");
    co_await While([&door] { return door.IsPlaying(); });
    // If the player has closed the window meanwhile, the gift was claimed there and this call does
    // nothing.
    AdventCalendar().Claim(Day(), object->Position());
  }
  OfferBonus();
}

// --- The same again for a film

void CalendarEventReward::OfferBonus() { adsButton->SetActive(AdventCalendar().CanShowBonusAds()); }

void CalendarEventReward::OnBonusClicked() {
  // The handler is set before the film starts, so that it is in place when the reward is granted.
  WrapperClass::SetOnRewardGranted({this, &CalendarEventReward::OnRewardGranted});
  WrapperClass::ShowAd(AdsID::Neutral, AdsTarget::CalendarBonus);
  WrapperClass::LogEvent("Watch Calendar Bonus" + std::to_string(Day() + 2));
}

void CalendarEventReward::OnRewardGranted() {
  adsButton->SetActive(false);
  // Booked at once, before the wait in ShowBonus, so the gift doesn't depend on the window staying
  // open.
  AdventCalendar().OnRewardVideoWatched(Day());
  StartRoutine(ShowBonus());
}

Routine<> CalendarEventReward::ShowBonus() {
  // Input is blocked while the film still covers the game; the gain would go unnoticed behind it.
  co_await While([] { return Core::Instance()->BlockInput(); });
  Utilities::ShowGain(AdventCalendar().Reward(Day()), object->Position());
}
