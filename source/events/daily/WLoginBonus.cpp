/*
 * Draws one page of login gifts into a fixed row of slots and claims the one that is due. Show has
 * to run first and again after each claim: it fills the slots from LoginBonus::Page and, through
 * ShowGift, remembers the due gift, on which CanClaim and OnClaimBonus rely. Apart from that, a
 * film can be watched for a few gems, which are added at once and shown when input is free again.
 */
#include "events/daily/WLoginBonus.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/LayoutGroup.h"
#include "engine/Random.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "shell/AudioManager.h"
#include "shell/Core.h"
#include "shell/language/RightToLeft.h"

template struct Registered<WLoginBonus>;

using State = LoginBonus::Gift::State;

namespace {

// After the first week a gift comes only every few days.
std::string WhenToComeBack() {
  // Without the server's time no day counts.
  if (!outside->isServerTimeKnown())
    return outside->translate("no_internet_connection", "The cloud can't be reached. Is it off, or has it moved?");
  // This goes before the day's number, so the number is named only when the next gift is further
  // away than tomorrow.
  if (LoginBonus::ComesTomorrow()) return outside->translate("lotd_complete", "Come back tomorrow!");
  // One text is put into the other: with the default texts, day 12 becomes "Day 12" and then
  // "Next: Day 12".
  const std::string day =
      Utilities::Replace(outside->translate("day_txt", "Day {0}"), "{0}", std::to_string(LoginBonus::NextDay()));
  return Utilities::Replace(outside->translate("next_points", "Next: {0}"), "{0}", day);
}

}  // namespace

void WLoginBonus::Describe(Fields& f) {
  f("itemImageList", itemImageList)("totalLoginDaysText", totalLoginDaysText)("light", light)("claimBtn", claimBtn);
  f("tomorrow", tomorrow)("adsButton", adsButton);
  f.Operation<&WLoginBonus::OnClaimFreeGems>("OnClaimFreeGems", this);
}

void WLoginBonus::Show() {
  const auto write = [](Text& line, const std::string& text, const std::string& number) {
    line.SetText(Utilities::Replace(text, "{0}", number));
  };
  write(*totalLoginDaysText, outside->translate("total_login_days", "Days with us: {0}"),
        std::to_string(SaveManager::privateData().totalLoginDays));
  // Forgets the old gift before drawing, because ShowGift sets it only when it meets one that is
  // due. Otherwise a gift that was just claimed could be claimed again.
  due = {};
  light->SetActive(false);
  // The number of slots in the window decides how many gifts are asked for. There has to be at
  // least one slot, since front() is used below.
  const std::vector<LoginBonus::Gift> page = LoginBonus::Page(static_cast<int>(itemImageList.size()));
  // The light needs their places, also in the window's first frame.
  itemImageList.front()->Parent()->Get<LayoutGroup>()->LayOutNow();
  for (std::size_t i = 0; i < page.size(); ++i) ShowGift(*itemImageList[i], page[i]);
  // CanClaim is valid only from here on, after the loop has gone through all gifts. The button and
  // the text about coming back exclude each other.
  claimBtn->SetActive(CanClaim());
  tomorrow->object->SetActive(!CanClaim());
  tomorrow->SetText(WhenToComeBack());
  Utilities::CheckArabicMultiline(tomorrow);
  adsButton->SetActive(WrapperClass::IsAdReady(AdsID::Neutral, AdsTarget::LoginBonus));
  // The range written here has to match the list of amounts in AdsGranted.
  write(*adsButton->GetBelow<Text>(), outside->translate("free_gems", "Free {0} gems"), "2-4");
}

bool WLoginBonus::CanClaim() const { return due.state == State::Due; }

void WLoginBonus::ShowGift(SceneObject& slot, const LoginBonus::Gift& gift) {
  const RegularData reward = Utilities::ParseRegular(gift.prize).at(0);
  slot.FindBelow("DayText")->Get<Text>()->SetText(
      Utilities::Replace(outside->translate("day_txt", "Day {0}"), "{0}", std::to_string(gift.day)));
  slot.FindBelow("Image")->Get<Image>()->sprite = Core::Instance()->IconSprite(reward.texture);
  // Amounts get a plus sign, as in "+3"; periods of time go without one.
  slot.FindBelow("Amount")->Get<Text>()->SetText((IsPeriod(reward.type) ? "" : "+") + reward.amountString);
  slot.FindBelow("Check")->SetActive(gift.state == State::Claimed);

  // Small gifts have one plate in three colours, big ones three plates.
  const bool isBig = slot.name.find("Big") != std::string::npos;
  // Both tables are indexed by Gift::State, so their order has to stay Claimed, Due, Later.
  constexpr const char* plates[] = {"bonus_claimed", "bonus_today", "bonus_later"};
  constexpr Color colors[] = {{0.83f, 0.78f, 0.77f, 1}, {0.54f, 0.92f, 1, 1}, {0.97f, 0.82f, 0.55f, 1}};
  auto* plate = slot.Get<Image>();
  const auto state = static_cast<std::size_t>(gift.state);
  if (isBig)
    plate->sprite = Sprite::Find(plates[state]);
  else
    plate->color = colors[state];
  slot.SetLocalScale(gift.state == State::Due ? 1.07f : 1);
  // What follows is for the due gift alone: it is kept for the claim, and the light moves behind
  // its slot.
  if (gift.state != State::Due) return;
  due = gift;
  light->SetActive(true);
  light->SetPosition(slot.Position());
}

void WLoginBonus::OnClaimBonus() {
  if (!CanClaim()) return;
  AudioManager::PlayEffect("win_prize");
  // The light stands where the due slot is, so its place serves as the starting point of the gain.
  // The page isn't redrawn here; the window does that by calling Show again.
  LoginBonus::Claim(due, light->Position());
}

// --- Gems for a film

void WLoginBonus::OnClaimFreeGems() {
  WrapperClass::SetOnRewardGranted({this, &WLoginBonus::AdsGranted});
  WrapperClass::ShowAd(AdsID::Neutral, AdsTarget::LoginBonus);
}

void WLoginBonus::AdsGranted() {
  AudioManager::PlayEffect("win_prize");
  // Eight entries weigh the chances: five of eight for 2 gems, two for 3 and one for 4, which
  // makes 2.5 gems on average.
  const int gems = Random::Choice(std::vector{2, 2, 2, 2, 2, 3, 3, 4});
  const std::vector<RegularData> reward = Utilities::ParseRegular(std::to_string(gems) + " gem");
  // The gems are added before they are shown, so they don't depend on the routine below reaching
  // its end.
  Utilities::AddRegular(reward, false, {}, {.freeCollectionType = "login_bonus_ads_reward"});
  StartRoutine(ShowGems(reward));
  WrapperClass::LogEvent("Watch LoginBonus Ad");
  // Stays hidden until the next Show asks again whether an ad is ready.
  adsButton->SetActive(false);
  LoyaltyFunctions::TrackBonus("login_bonus_ads", reward, reward);
}

// The film's last page covers the window until then.
Routine<> WLoginBonus::ShowGems(std::vector<RegularData> gems) {
  // The routine waits over several frames, so it takes its gems by value and doesn't depend on the
  // caller's list.
  co_await While([] { return Core::Instance()->BlockInput(); });
  Utilities::ShowGain(gems, adsButton->Position());
}
