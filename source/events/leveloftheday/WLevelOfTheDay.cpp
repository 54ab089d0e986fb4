/*
 * Shows today's special level with its prizes, lost tries and remaining time, and starts it or
 * sells new tries. The state itself belongs to LevelOfTheDay; the window reads it again every
 * second and redraws the prizes when rewardsFor differs from what it last showed. A tap takes the
 * same path first, so it acts on the present day. The end of the code brings the window to the
 * home screen, as a button and as a pop-up.
 */
#include "events/leveloftheday/WLevelOfTheDay.h"

#include "board/levels/LevelData.h"
#include "economy/currencies/GemSpending.h"
#include "economy/currencies/GemsManager.h"
#include "economy/currencies/PriceButton.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rows.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "events/leveloftheday/LevelOfTheDay.h"
#include "foundation/CooldownManager.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Settings.h"
#include "shell/language/RightToLeft.h"
#include "shell/widgets/RewardView.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/HomeButton.h"
#include "vaza/home/HomePopUp.h"
#include "vaza/rooms/ClientRoomData.h"

template struct Registered<WLevelOfTheDay>;

namespace {
LevelOfTheDay& Today() { return LevelOfTheDay::Instance(); }
}  // namespace

void WLevelOfTheDay::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("rewardItemTemplate", rewardItemTemplate)("rechargeInfo", rechargeInfo)("lockIcon", lockIcon);
  f("loseIconList", loseIconList)("timeLeftText", timeLeftText)("playButton", playButton)("adsButton", adsButton);
  f("characterImage", characterImage)("cheatElementText", cheatElementText);
}

void WLevelOfTheDay::OnFirstFrame() {
  // Marks the coming level as the day's level. By this type a win is later recognised and
  // rewarded.
  LevelData::Instance()->CurrentLevelType = BuildConfig::LevelType::LevelOfTheDay;
  ClientRoomData& rooms = ClientRoomData::Instance();
  const ClientRoomDataRow* room = rooms.Find(CurrentRoom());
  // If the room or its sprite isn't found, the window keeps the picture it came with.
  if (const Sprite* client = room ? rooms.ClientSprite(room->ClientSprite) : nullptr) characterImage->sprite = client;
  ShowDay();
  // Runs in real time, so the countdown goes on even if the game's own time stands still.
  Repeat(this, 0, 1, [this] { UpdateView(); }).RealTime();
}

void WLevelOfTheDay::ShowDay() {
  // Remembers what is on display; UpdateView and OnButtonClick compare it with rewardsFor to
  // notice a change.
  shownRewards = Today().rewardsFor;
  FillRows(*rewardItemTemplate, Today().rewardsList, RewardView::Fill);
  cheatElementText->object->Parent()->SetActive(Settings::Get().cheatActivate);
  cheatElementText->SetText(std::to_string(Today().currentLevelElement));
  // The mark of an open try has to be read before the call, since ShowLosses asks for the count
  // and that clears it. It tells whether the last heart should break as a new one.
  ShowLosses(SaveManager::privateData().levelofthedayHasPlayedGame);
}

void WLevelOfTheDay::UpdateView() {
  // Has to come first: everything below reads the state that Init may just have moved on to a new
  // day.
  Today().Init();
  if (Today().rewardsFor != shownRewards) ShowDay();  // midnight has passed, or the cloud tells late of a season
  const bool isFail = Today().IsFail();
  rechargeInfo->SetActive(isFail);
  PriceButton::SetAffordable(*rechargeInfo->Get<Button>(), Gems().HasAmount(LevelOfTheDay::RESET_GEM));
  lockIcon->SetActive(Today().IsComplete());
  playButton->SetInteractable(!Today().IsComplete());
  adsButton->object->SetActive(isFail && WrapperClass::IsAdReady(AdsID::Neutral, AdsTarget::LevelOfTheDay));
  timeLeftText->SetText(
      Today().IsComplete()
          ? outside->translate("lotd_complete", "Come back tomorrow!")
          : Utilities::InReadingOrder({outside->translate("time_left", "Time left"), ": ",
                                       CooldownManager::GetCooldownTextFromTimeLeft(Today().GetEventTimeLeft())}));
}

// A heart breaks for each lost try. The one that has just gone breaks before the player's eyes.
void WLevelOfTheDay::ShowLosses(bool isLastNew) {
  const int lost = Today().GetLevelLoseCount();
  for (int i = 0; i < static_cast<int>(loseIconList.size()); ++i) {
    // With two tries lost and the last one new, the first heart is broken at once, the second
    // starts whole and breaks in LoseAnim, and the third stays whole.
    const bool isNew = isLastNew && i == lost - 1;
    loseIconList[static_cast<std::size_t>(i)]->Get<Image>()->sprite =
        Sprite::Find(i < lost && !isNew ? "lose_icon" : "lose_empty_icon");
    if (isNew) StartRoutine(LoseAnim(loseIconList[static_cast<std::size_t>(i)]));
  }
}

Routine<> WLevelOfTheDay::LoseAnim(Ref<SceneObject> mark) {
  // Leaves the player time to look before the heart breaks. Then it jumps to 1.6 times its size
  // and, 0.4 seconds later, bounces back.
  co_await Seconds(0.8f);
  mark->Get<Image>()->sprite = Sprite::Find("lose_icon");
  mark->SetLocalScale(1.6f);
  co_await TweenScale(mark, 1, 0.5f).Delay(0.4f).Ease(Ease::OutBounce);
}

// --- Its buttons

// In midnight's first second the window still offers what yesterday had to sell. Then it shows the new day instead.
void WLevelOfTheDay::OnButtonClick(std::string_view name) {
  // Kept from before the update. If the number has changed, the tap was meant for something that
  // is no longer shown, and it is dropped.
  const int offered = shownRewards;
  UpdateView();
  if (shownRewards != offered) return;
  if (name == "cheatPlus" || name == "cheatMin") LookAtDay(name == "cheatPlus" ? 1 : -1);
  if (name == "play" && !Today().IsComplete()) Play();
  if (name == "ads") OfferAd();
}

// Without tries it buys new ones.
void WLevelOfTheDay::Play() {
  // With tries left the window closes first, and the one for boosters opens once that is done.
  if (!Today().IsFail())
    return Windows().CloseActiveWindow(true, [] { Windows().ShowWindow("Decor/WHeadStartBooster"); });
  // Covers the payment and the new tries, so that both are saved together.
  const SaveManager::Together together;
  // If the gems don't suffice, nothing else happens and the tries stay used up.
  if (!Gems().TrySubtract(LevelOfTheDay::RESET_GEM, GemSpending::LevelOfTheDay, true, "reset_lotd")) return;
  Today().GiveTries(LevelOfTheDay::TRIES);
  // No try was lost just now, so the hearts are only redrawn, without breaking one.
  ShowLosses(false);
  UpdateView();
  WrapperClass::LogEvent("Reset Level of The Day", {}, true);
}

void WLevelOfTheDay::LookAtDay(int step) {
  // The buttons for other days work only with cheats on, whatever name comes in.
  if (!Settings::Get().cheatActivate) return;
  Today().Shift(step);
  UpdateView();
}

void WLevelOfTheDay::OfferAd() {
  WrapperClass::OfferAd(AdsTarget::LevelOfTheDay, outside->translate("leveloftheday_txt", "Level of the Day"),
                        outside->translate("watch_ad_level_of_the_day", "Watch a short film for one more try?"), this,
                        {this, &WLevelOfTheDay::AdsGranted});
}

void WLevelOfTheDay::AdsGranted() {
  // One film gives one try: three lost become two. PlayLevel isn't called here, so the player
  // still has to press play.
  Today().GiveTries(1);
  ShowLosses(false);
  UpdateView();
  WrapperClass::LogEvent("Watch LOTD ad", {}, true);
}

// --- At home

namespace {

bool IsOn() {
  // Brings the state up to date before answering, as home may ask before anything else has done so
  // on a new day.
  Today().Init();
  // Once the level is won the button disappears until the next day, except with cheats, where
  // other days can still be looked at.
  return Today().IsAnyEventAvailable() && (!Today().IsComplete() || Settings::Get().cheatActivate);
}

const HomeButton button({.name = "Level Of The Day",
                         .place = HomeButton::BesidePlay,
                         .order = 20,
                         .icon = "level_of_the_day_icon",
                         .isWanted = &IsOn,
                         .label =
                             [] { return CooldownManager::GetCooldownTextFromTimeLeft(Today().GetEventTimeLeft()); },
                         .opensAt = LevelOfTheDay::LEVEL_TO_UNLOCK,
                         .title = "leveloftheday_txt",
                         .window = "Decor/WLevelOfTheDay"});

// On the second visit of a run, in the calm plan only when it's new.
void ShowByItself() {
  static RunState<bool> wasShown;
  bool& isNew = SaveManager::privateData().firstTimeUnlockLOTD;
  const bool isSecondVisit = !HomePopUp::IsCalm() && HomePopUp::IsVisit(1, 1) && !HomePopUp::IsVisit(2, 2);
  // Opens at most once in a run. A player for whom it is new doesn't have to wait for the second
  // visit.
  if (*wasShown || !(isSecondVisit || isNew)) return;
  *wasShown = HomePopUp::Open("Decor/WLevelOfTheDay");
  // Only a window that really opened uses up the newness; otherwise a later visit can try again.
  if (*wasShown) HomePopUp::NoLongerNew(isNew);
}
const HomePopUp popUp("level of the day", &ShowByItself, [] { return Today().IsWaiting(); });

}  // namespace
