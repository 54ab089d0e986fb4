// Boosters and stars for ads.

#include "board/SessionInfo.h"
#include "board/levels/LevelData.h"
#include "engine/Templates.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "foundation/kit/Collections.h"
#include "services/WrapperClass.h"
#include "session/FieldAssistant.h"
#include "session/SessionAssistant.h"
#include "session/boosters/BoosterPanel.h"
#include "session/boosters/FieldBoosters.h"
#include "shell/Core.h"
#include "shell/TooltipManager.h"

// Can be called repeatedly: it does nothing while the button exists or once an ad has been
// started. At currentLevelPlayed 26 no button appears, at 27 it can.
void FieldBoosters::ShowBoosterAdsButton() {
  constexpr int lastLevelWithout = 26;
  if (SaveManager::publicData().currentLevelPlayed <= lastLevelWithout || hasWatchedBoosterAds || boosterAdsGO ||
      Core::Instance()->IsSpenderBaseOnStatus() || !WrapperClass::IsAdReady(AdsID::Helper, AdsTarget::BoosterAdsHelper))
    return;
  boosterAdsGO = Templates::Make("M3/BoosterAdsButton", FieldAssistant::main->boosterPanel->object->Parent());
  boosterAdsGO->SetLocalScale(0);
  // The beckoning starts only when the button has grown to full size, since both change its scale
  // and would disturb each other.
  TweenScale(boosterAdsGO, 1, 0.5f).Ease(Ease::OutBounce).OnDone(this, [this] { StartRoutine(Beckon(boosterAdsGO)); });
}

Routine<> FieldBoosters::Beckon(Ref<SceneObject> button) {
  // The Ref turns empty when the button is destroyed, which ends the loop at its next check. One
  // round takes 1 + 0.5 + 0.5 = 2 seconds.
  while (button) {
    co_await Seconds(1);
    co_await TweenScale(button, 1.2f, 0.5f);
    co_await TweenScale(button, 1, 0.5f).Ease(Ease::OutBounce);
  }
}

void FieldBoosters::HideBoosterAdsButton() {
  if (boosterAdsGO) boosterAdsGO->Destroy();
}

void FieldBoosters::WatchBoosterAd() {
  // Out of turn the tap is ignored, and the button stays for a later one.
  if (!FieldAssistant::IsPlayersTurn()) return;
  // Set before the ad is shown, so that the callback is in place when the reward comes.
  WrapperClass::SetOnRewardGranted({this, &FieldBoosters::OnBoosterAdsGranted});
  WrapperClass::ShowAd(AdsID::Helper, AdsTarget::BoosterAdsHelper);
  // Set when the ad starts and not when the reward is granted, so no new button is offered even if
  // the reward never comes.
  hasWatchedBoosterAds = true;
}

void FieldBoosters::OnBoosterAdsGranted() {
  // A copy, because the rows of other types are erased from it.
  std::vector<BoosterDataRow> rows = BoosterData::Rows();
  std::erase_if(rows, [](const BoosterDataRow& row) { return row.Type != "HeadStartBooster"; });
  // AddHeadStartBooster places what stands in this list and then clears it, so the gift is added
  // to whatever is there already.
  LevelData::Instance()->usedBoosterID.push_back(Utils::GetRandom(rows));
  SessionAssistant::main->Continue();
  HideBoosterAdsButton();
  LevelData::Instance()->AddLevelSpendingData(LevelSpendingType::HeadstartBoosterAds, 1);
  WrapperClass::LogEvent("Watch Boooster Ads");
}

void FieldBoosters::OnAudioAdRewardedEvent() {
  // Scaled to nothing before it is activated, or it could show at full size for a moment before it
  // grows.
  uiBonusStar->SetLocalScale(0);
  uiBonusStar->SetActive(true);
  lvlCompleteDoubleStarText->SetActive(true);
  TweenScale(uiBonusStar, 1, 0.35f);
  // Across, the place is measured from the star's parent, and in height from the star itself: a
  // parent at x = 1 and a star at y = 3 give (3.5, 3).
  const Vector2 place{uiBonusStar->Parent()->Position().x + 2.5f, uiBonusStar->Position().y};
  Tooltips().ShowTooltip("",
                         outside->translate("ads_bonus_star", "You will earn another star by completing this level!"),
                         place, TooltipArrow::RIGHT, 350, 0.5f, 4, TooltipTheme::Black);
}
