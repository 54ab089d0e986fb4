/*
 * Draws the weekend trail once when the window appears, then refreshes tokens, deal, buttons and
 * time each second until the weekend is over. The state lives in WeeklyEvent, its saved progress
 * and EventBypass; the window reads it anew at each refresh. Much of the code dereferences the
 * current weekend, so IsOver has to be asked first. Clicks arrive in one dispatcher, and a refill,
 * a purchase or a watched ad ends in UpdateView, which shows the new counts without waiting for
 * the next tick. The home button and the pop-up at the end open this same window.
 */
#include "events/weekend/WeeklyEventWindow.h"

#include <string>

#include "board/levels/LevelData.h"
#include "economy/currencies/GemSpending.h"
#include "economy/currencies/GemsManager.h"
#include "economy/currencies/PriceButton.h"
#include "economy/shop/IAPManager.h"
#include "economy/shop/ShopData.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/Slider.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "events/seasonal/SeasonalManager.h"
#include "events/weekend/EventBypass.h"
#include "events/weekend/WeeklyEvent.h"
#include "foundation/CooldownManager.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/TooltipManager.h"
#include "shell/language/RightToLeft.h"
#include "shell/widgets/RewardView.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/HomeButton.h"
#include "vaza/home/HomePopUp.h"

template struct Registered<WeeklyEventWindow>;

namespace {

// Must not be called while no weekend is in sight, because the pointer is null then.
const WeeklyEvent::Event& Weekend() { return *WeeklyEvent::Instance().currentActiveEvent(); }
EventBypass& Tokens() { return EventBypass::Instance(); }
std::string TimeLeft(double seconds) { return CooldownManager::GetCooldownTextFromTimeLeft(seconds); }
// At midnight its window closes; a chest that was earned opens at home.
bool IsOver() {
  const WeeklyEvent::Event* weekend = WeeklyEvent::Instance().currentActiveEvent();
  // A missing weekend counts as over, so a false result also promises that Weekend() can be
  // dereferenced.
  return !weekend || weekend->Status() == EventStatus::Expired;
}
// False before the start as well as after the last win; in both cases the window stays open, but
// shows a text in place of the deal.
bool IsPlayable() { return Weekend().Status() == EventStatus::OnProgress && !Weekend().IsComplete(); }

}  // namespace

void WeeklyEventWindow::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("trail", trail)("progressPointGO", progressPointGO)("progressFill", progressFill)("rewardGO", rewardGO);
  f("firstCheckPoint", firstCheckPoint)("secondCheckPoint", secondCheckPoint)("timeLeftText", timeLeftText);
  f("timeContainerRT", timeContainerRT)("tokens", tokens)("cooldownText", cooldownText)("iapLeftText", iapLeftText);
  f("iapPurchaseGO", iapPurchaseGO)("purchaseItemTemplate", purchaseItemTemplate)("fallbackDescGO", fallbackDescGO);
  f("playButton", playButton)("purchaseButton", purchaseButton)("adsButton", adsButton)("rechargeInfo", rechargeInfo)(
      "lockIcon", lockIcon);
}

void WeeklyEventWindow::OnFirstFrame() {
  // Nothing below may run without a weekend, since ShowTrail reads its levels and chests.
  if (IsOver()) return TellOfEnd();
  // Shared level data is switched to the weekend's levels here, before Play can lead on to the
  // booster window.
  LevelData::Instance()->CurrentLevelType = BuildConfig::LevelType::WeeklyEvent;
  ShowTrail();
  ShowDeal();
  // Hidden until OnWindowOpen slides it in.
  timeContainerRT->SetActive(false);
  Repeat(this, 0, 1, [this] { UpdateView(); }).RealTime();
}

// Whoever comes from one of its levels hears why there is no other, unless that has earned a chest: it opens by itself.
void WeeklyEventWindow::TellOfEnd() {
  CloseWindow();
  const WeeklyEvent::Event* weekend = WeeklyEvent::Instance().currentActiveEvent();
  // Without any weekend the notice is shown too; the null test has to come before HasLeftChest.
  if (!weekend || !weekend->HasLeftChest())
    Windows().ShowInfo({.title = outside->translate("weeklyevent_title", "Weekend Trail"),
                        .message = outside->translate("event_expired_desc", "This event is over")});
}

void WeeklyEventWindow::OnWindowOpen() {
  WrapperClass::LogEvent("weekendevent_popup");
  timeContainerRT->SetActive(true);
  const float place = timeContainerRT->Rect()->anchoredPosition.y;
  // The position set in the scene is where the slide ends. Flipping its sign gives the start: a
  // place of -80 begins at 80 and moves to -80 in a quarter of a second.
  timeContainerRT->Rect()->anchoredPosition.y = -place;
  TweenAnchoredY(timeContainerRT, place, 0.25f).RealTime();
  // A chest that is due comes up at once, and Play refuses to go on until it is dealt with.
  if (!IsOver() && Weekend().IsChestDue()) Windows().ShowWindow("Decor/WOpenEventBox");
}

// --- The trail

void WeeklyEventWindow::ShowTrail() {
  const int level = Weekend().CurrentLevel(), count = Weekend().leveling.Count();
  // A trail 1000 wide with ten levels has a step of 100, and three wins fill 0.3 of the bar. The
  // lower bound of 1 avoids a division by zero when the set has no levels.
  const float step = trail->Rect()->Size().x / static_cast<float>(std::max(count, 1));
  progressFill->SetValue(static_cast<float>(level) / static_cast<float>(std::max(count, 1)));
  for (int i = 1; i <= count; ++i) {
    SceneObject* point = CopyRow(*progressPointGO);
    // Counting from 1 leaves position 0 for "nothing won yet" and puts the last point at the full
    // width.
    point->Rect()->anchoredPosition.x = step * static_cast<float>(i);
    point->GetBelow<Text>()->SetText(std::to_string(i));
    // With 3 levels won, points 1 to 3 are done and point 4 pulses as the next to play. On a
    // finished trail no point pulses.
    if (i <= level) point->Get<Image>()->sprite = Sprite::Find("level_point_done");
    if (i == level + 1) TweenScale(point, 1.2f, 0.6f).Ease(Ease::InOutSine).Loop(true);
    point->SetActive(true);
  }
  // The template is hidden once the copies are made; they are switched on one by one above.
  progressPointGO->SetActive(false);
  for (std::size_t tier = 0; tier < rewardGO.size(); ++tier) {
    rewardGO[tier]->SetActive(tier < Weekend().rewards.size());
    // The scene may hold more chests than the weekend has rewards. The surplus ones are skipped,
    // as there is no reward to read for them.
    if (!rewardGO[tier]->IsActive()) continue;
    rewardGO[tier]->Rect()->anchoredPosition.x = step * static_cast<float>(Weekend().rewards[tier].target);
    ShowChest(*rewardGO[tier], tier);
  }
  // Marks and chests use the same step as the points, so each stands exactly at its level.
  firstCheckPoint->Rect()->anchoredPosition.x = step * WeeklyEvent::FIRST_CHECKPOINT;
  secondCheckPoint->Rect()->anchoredPosition.x = step * WeeklyEvent::SECOND_CHECKPOINT;
  firstCheckPoint->SetActive(count >= WeeklyEvent::FIRST_CHECKPOINT);
  secondCheckPoint->SetActive(count >= WeeklyEvent::SECOND_CHECKPOINT);
  // Has to follow the two SetActive calls: it hides a checkpoint that lies behind, and they would
  // switch it on again.
  ShowCheckpoints();
}

// One that was reached stands open. The last one tells what is special in it.
void WeeklyEventWindow::ShowChest(SceneObject& chest, std::size_t tier) {
  const WeeklyReward& reward = Weekend().rewards[tier];
  // The level can drop below the target after a fall to a checkpoint; the saved claim keeps such a
  // chest open. One claimed at level 5 stays open when the player is back at 3.
  const bool isOpen = Weekend().CurrentLevel() >= reward.target || WeeklyEvent::Progress().rewardClaimed.at(tier);
  for (const char* part : {"Tooltip", "Plate", "Season Reward"}) chest.Find(part)->SetActive(!isOpen);
  if (isOpen) {
    // This table and the one with the names have three entries, so the tier must be 0, 1 or 2.
    constexpr const char* opened[]{"chestsmall_open", "chestmedium_open", "chestbig_open"};
    chest.Find("Picture")->Get<Image>()->sprite = Sprite::Find(opened[tier]);
    return;
  }
  constexpr std::pair<const char*, const char*> names[]{
      {"small_chest", "Small Chest"}, {"medium_chest", "Medium Chest"}, {"large_chest", "Large Chest"}};
  std::string words = outside->translate(names[tier].first, names[tier].second);
  if (tier == 2) {
    // The tooltip shows the first entry of the list, so the order in which GetRewardsData returns
    // its rewards matters here.
    const RegularData best = WeeklyEvent::Instance().GetRewardsData(reward).at(0);
    words += "\n" + Utilities::InReadingOrder({"+ ", Utilities::GetIcon(best.texture), " ", best.amountString});
  }
  SetText(*chest.Find("Tooltip")->Get<Text>(), words);
  chest.Find("Plate")->GetBelow<Text>()->SetText(
      Utilities::InReadingOrder({outside->translate("stage", "Stage"), " ", std::to_string(reward.target)}));

  const SeasonalManager& season = Season();
  SceneObject* coupons = chest.Find("Season Reward");
  coupons->SetActive(season.isActive());
  // The loop above has already switched this part on, so it is hidden again without a season, and
  // seasonalData isn't read.
  if (!season.isActive()) return;
  coupons->Get<Image>()->sprite = Sprite::Find(season.seasonalData->spriteName);
  coupons->GetBelow<Text>()->SetText("x" + std::to_string(SeasonalManager::WEEKLY_EVENT_REWARD.at(tier)));
}

// A pin marks where the player would fall back to, flags what lies ahead.
void WeeklyEventWindow::ShowCheckpoints() const {
  const int current = Weekend().CurrentCheckPoint();
  const auto show = [current](SceneObject& mark, int level) {
    // With a current checkpoint of 0 both marks are flags. With 3 the first is the pin and the
    // second a flag. With 7 the first is hidden and the second is the pin.
    mark.Get<Image>()->sprite = Sprite::Find(current == level ? "current_checkpoint" : "next_checkpoint");
    if (current > level) mark.SetActive(false);
  };
  show(*firstCheckPoint, WeeklyEvent::FIRST_CHECKPOINT);
  show(*secondCheckPoint, WeeklyEvent::SECOND_CHECKPOINT);
}

void WeeklyEventWindow::ShowDeal() {
  // The deal must be listed in the shop data, as the result of the search is dereferenced
  // unchecked.
  const ShopDataRow& deal = *ShopData::Find(WeeklyEvent::DEAL);
  FillRows(*purchaseItemTemplate, Utilities::ParseRegular(deal.Items), RewardView::Fill);
}

// --- Each second

void WeeklyEventWindow::UpdateView() {
  // The tick that finds the weekend over closes the window and must leave at once, since the rest
  // reads the weekend.
  if (IsOver()) return CloseWindow();
  Tokens().UpdateView();
  const bool isPlayable = IsPlayable();
  iapPurchaseGO->SetActive(isPlayable);
  // The text and the deal take turns: exactly one of them is visible.
  fallbackDescGO->object->SetActive(!isPlayable);
  if (!isPlayable)
    SetText(*fallbackDescGO,
            Weekend().IsComplete()
                ? outside->translate("weekend_done", "A new trail opens next Friday!")
                : outside->translate("weekend_invitation", "Climb the trail before Monday and open all three chests!"));
  ShowTokens(isPlayable);
  ShowTime();

  // The saved count may exceed the limit, for instance when a deal is given twice; the lower bound
  // then shows 0 instead of -1.
  const int left = std::max(0, IAP_PURCHASE_LIMIT - WeeklyEvent::Progress().iapPurchaseCount);
  iapLeftText->SetText(Utilities::InReadingOrder({outside->translate("purchase_available", "Available"), ": ",
                                                  std::to_string(left), " / ", std::to_string(IAP_PURCHASE_LIMIT)}));
  purchaseButton->SetInteractable(left > 0);
  purchaseButton->object->GetBelow<Text>()->SetText(left > 0 ? Purchases().GetProductLocalizedPrice(WeeklyEvent::DEAL)
                                                             : outside->translate("purchased", "Purchased"));
}

void WeeklyEventWindow::ShowTokens(bool isPlayable) {
  const bool hasNone = Tokens().CurrentBypass() == 0;
  tokens->SetText(std::to_string(Tokens().CurrentBypass()) + "/" + std::to_string(EventBypass::MaxBypass));
  // The part to hide is two levels above the label, so the scene has to keep this nesting.
  cooldownText->object->Parent()->Parent()->SetActive(hasNone);
  if (hasNone) cooldownText->SetText(TimeLeft(Tokens().GetChargeTimeLeft()));
  // The refill price appears just when a click on Play would buy tokens instead of starting a
  // level.
  rechargeInfo->SetActive(hasNone && isPlayable);
  PriceButton::SetAffordable(*rechargeInfo->Get<Button>(), Gems().HasAmount(EventBypass::REFILL_COST));
  lockIcon->SetActive(!isPlayable);
  playButton->SetInteractable(isPlayable);
  adsButton->object->SetActive(isPlayable && hasNone &&
                               WrapperClass::IsAdReady(AdsID::Neutral, AdsTarget::WeeklyEvent));
}

void WeeklyEventWindow::ShowTime() const {
  const auto with = [](const std::string& words, double seconds) {
    return Utilities::InReadingOrder({words, ": ", TimeLeft(seconds)});
  };
  // Time to the end is the default. Before the start the countdown replaces it, and after the last
  // win a text without a time does.
  std::string text = with(outside->translate("time_left", "Time left"), Weekend().GetEventTimeLeft());
  if (Weekend().Status() == EventStatus::Countdown)
    text = with(outside->translate("start_in", "Starts in"), Weekend().GetCountdownTimeLeft());
  else if (Weekend().IsComplete())
    text = outside->translate("event_complete_desc", "You have won them all!");
  timeLeftText->SetText(text);
}

// --- Its buttons

// After the weekend's last second the window is about to close.
void WeeklyEventWindow::OnButtonClick(std::string_view name) {
  if (isBlockClick || IsOver()) return;
  Tooltips().HideTooltipImmediately();
  if (name == "play") Play();
  if (name == "close") CloseWindow();
  if (name == "help") Windows().ShowWindow("Decor/WWeeklyEventHelp");
  if (name == "event_bypass") ExplainTokens();
  // The limit is asked again because the button is refreshed only once a second and may still look
  // available.
  if (name == "purchase" && WeeklyEvent::Progress().iapPurchaseCount < IAP_PURCHASE_LIMIT) Buy();
  if (name == "ads") OfferAd();
}

// Without tokens it buys new ones.
void WeeklyEventWindow::Play() {
  if (!IsPlayable() || Weekend().IsChestDue()) return;
  // No token is taken here; the booster window opens once this one has closed.
  if (Tokens().CurrentBypass() > 0)
    return Windows().CloseActiveWindow(true, [] { Windows().ShowWindow("Decor/WHeadStartBooster"); });
  // Must be created before the payment, so that it spans both the gems and the tokens.
  const SaveManager::Together together;
  // A failed payment leaves here, before any token is given.
  if (!Gems().TrySubtract(EventBypass::REFILL_COST, GemSpending::WeeklyEvent, false, "refill_weekend_token")) return;
  Tokens().RechargeBypass(EventBypass::MaxBypass);
  UpdateView();
  WrapperClass::LogEvent("Recharge Bypass");
}

void WeeklyEventWindow::ExplainTokens() const {
  const std::string text = Tokens().CurrentBypass() > 0
                               ? outside->translate("token_desc", "Each try costs a ticket. A won level gives it back.")
                               : outside->translate("token_empty_desc", "Soon all tickets come back together.");
  Tooltips().ShowTooltip(outside->translate("token", "Tickets"), text, tokens->object->Position() + Vector2{0, -0.6f},
                         TooltipArrow::TOP_LEFT, 600, 0.5f, 4, TooltipTheme::Black);
}

// Bought late or here, the deal counts as soon as it is given.
void WeeklyEventWindow::Buy() {
  IAPManager* purchases = &Purchases();
  // The purchase may finish after the window is gone. The deal is given in any case, and the
  // window is refreshed only if it still exists.
  purchases->BuyIAP(WeeklyEvent::DEAL, this, {purchases, [purchases, self = Ref(this)](const ShopDataRow& deal) {
                                                purchases->GivePurchase(deal);
                                                if (self) self->UpdateView();
                                              }});
}

void WeeklyEventWindow::OfferAd() {
  WrapperClass::OfferAd(AdsTarget::WeeklyEvent, outside->translate("weeklyevent_title", "Weekend Trail"),
                        outside->translate("watch_ad_weekly_event", "Watch a short film for a free ticket?"), this,
                        {Core::Instance(), [window = Ref(this)] { AdsGranted(window); }});
}

// The weekend may end during the film: then the ticket waits for the next one.
void WeeklyEventWindow::AdsGranted(const Ref<WeeklyEventWindow>& window) {
  Utilities::AddRegular(Utilities::ParseRegular("1 event_bypass"), false);
  if (window) window->UpdateView();
  WrapperClass::LogEvent("Watch weekly event ad");
}

// --- At home

namespace {

// A weekend may begin while the player is at home.
bool IsInSight() {
  // Has to come first: it may replace the weekend that the next line asks about.
  WeeklyEvent::Instance().Init();
  return WeeklyEvent::Instance().isAnyEventAvailable();
}

// Needs a weekend in sight, so it may only be asked after IsInSight has said yes.
HomeButton::Label TimeToGo() {
  return Weekend().Status() == EventStatus::Countdown ? TimeLeft(Weekend().GetCountdownTimeLeft())
                                                      : HomeButton::TimeLeft(Weekend().GetEventTimeLeft());
}

const HomeButton button({.name = "Weekend",
                         .place = HomeButton::BesidePlay,
                         .order = 10,
                         .icon = "weekend_event_icon",
                         .isWanted = &IsInSight,
                         .label = &TimeToGo,
                         .opensAt = WeeklyEvent::LEVEL_TO_UNLOCK,
                         .title = "weeklyevent_title",
                         .window = "AllScene/WWeeklyEvent"});

// On the first visit of a run, in the calm plan only when it's new.
void ShowByItself() {
  bool& isNew = SaveManager::privateData().firstTimeUnlockWeeklyEvent;
  const bool isFirstVisit = !HomePopUp::IsCalm() && !HomePopUp::IsVisit(1, 1);
  // The mark of being new is removed only if the window really opened; otherwise a later visit
  // tries again.
  if ((isFirstVisit || isNew) && HomePopUp::Open("AllScene/WWeeklyEvent")) HomePopUp::NoLongerNew(isNew);
}
const HomePopUp popUp("weekend", &ShowByItself, [] { return WeeklyEvent::Instance().ShouldShowWindow(); });

}  // namespace
