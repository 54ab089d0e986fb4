/*
 * Offers one booster and carries out the purchase, either for gems or for a watched ad.
 * InitWithData fills it as a window and UpdateData as the panel in the level; both end in Show,
 * which decides between the two offers. Buy and the close button then follow that decision.
 * Closing goes through Close, which knows whether a window or the panel has to go.
 */
#include "economy/boosters/WBuyBoosters.h"

#include "board/AmuletID.h"
#include "board/levels/LevelData.h"
#include "board/levels/LevelSpendingType.h"
#include "economy/boosters/AmuletsManager.h"
#include "economy/currencies/GemsManager.h"
#include "economy/currencies/PriceButton.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "services/WrapperClass.h"
#include "session/SessionAssistant.h"
#include "shell/Core.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WindowManager.h"

template struct Registered<WBuyBoosters>;

void WBuyBoosters::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("icon", icon)("titleText", titleText)("amountText", amountText)("descText", descText);
  f("buttonText", buttonText)("buyBtn", buyBtn)("adsIcon", adsIcon);
}

// Gems that are bought meanwhile turn the button green.
void WBuyBoosters::OnFirstFrame() { Gems().OnValueUpdated.Add(this, &WBuyBoosters::UpdateView); }

void WBuyBoosters::InitWithData(const std::any& data) {
  // The data must hold exactly a BuyBoosterData; any other type makes the cast throw.
  const auto& offer = std::any_cast<const BuyBoosterData&>(data);
  boosterData = offer.dataRow;
  windowCloseAction = offer.closeAction;
  showAdsOffer = offer.showAds;
  Show();
}

void WBuyBoosters::UpdateData(int id, bool adsOffer) {
  boosterData = BoosterData::Rows().at(id);
  showAdsOffer = adsOffer;
  Show();
}

bool WBuyBoosters::CanShowAd() const {
  // Only the hammer can come from an ad, and only while one is ready, so the answer can change
  // between two calls.
  return boosterData.Idx == static_cast<int>(AmuletID::Hammer) &&
         WrapperClass::IsAdReady(AdsID::Helper, AdsTarget::HammerBooster);
}

void WBuyBoosters::Show() {
  const AmuletsManager& boosters = Amulets();
  const std::string name = boosters.GetName(boosterData.Idx);
  // showAdsOffer is the wish, isShowingAdsOffer what is really offered. It is settled once here,
  // so that texts, price and the action of the button agree until the next Show, even if an ad
  // becomes ready meanwhile.
  isShowingAdsOffer = showAdsOffer && CanShowAd();
  icon->sprite = Core::Instance()->IconSprite(boosterData.Sprite);
  SetText(*titleText, name);
  amountText->SetText(std::to_string(isShowingAdsOffer ? 1 : boosterData.Amount));
  adsIcon->object->SetActive(isShowingAdsOffer);
  if (isShowingAdsOffer) {
    SetText(*descText, outside->translate("watch_short_ad", "Watch a short film for a hammer?"));
    SetText(*buttonText, outside->translate("watch", "Watch"));
  } else {
    SetText(*descText, boosters.GetDescription(boosterData.Idx));
    SetText(*buttonText, Utilities::InReadingOrder({outside->translate("buy", "Buy"), " ", Utilities::GetIcon("gem"),
                                                    " ", std::to_string(boosterData.Price)}));
  }
  UpdateView();
}

void WBuyBoosters::UpdateView() {
  // Runs again at each change of the gems, and an ad doesn't depend on them, so its look must not
  // be replaced by that of a price.
  if (isShowingAdsOffer)
    PriceButton::SetLook(*buyBtn, "YellowButton");
  else
    PriceButton::SetAffordable(*buyBtn, Gems().HasAmount(boosterData.Price));
}

void WBuyBoosters::OnButtonClick(std::string_view name) {
  if (name == "buy") return Buy();
  if (name != "close") return;
  Close();
  // Whoever declines to pay for a hammer is offered one for an ad. Closing that ad offer doesn't
  // bring up another, because isShowingAdsOffer is then true. Buy calls Close directly, so a
  // purchase doesn't lead here either.
  if (!isShowingAdsOffer && CanShowAd())
    Windows().ShowWindow("Decor/WBuyBoosters", BuyBoosterData{boosterData, {}, true});
}

// The panel in the level goes by letting the level go on.
void WBuyBoosters::Close() {
  // Only a window opened through the window manager has a controller; without one this is the
  // panel.
  if (Controller())
    CloseWindow();
  else if (SessionAssistant::main)
    SessionAssistant::main->Continue();
}

void WBuyBoosters::Buy() {
  if (isShowingAdsOffer) {
    // Set before the ad starts, so that the reward finds its receiver.
    WrapperClass::SetOnRewardGranted({this, &WBuyBoosters::OnAdsWatched});
    return WrapperClass::ShowAd(AdsID::Helper, AdsTarget::HammerBooster);
  }
  using enum GemSpending;
  // Indexed by Idx, so a new row in the table needs an entry here too, or the lookup runs past the
  // end.
  static constexpr GemSpending reasons[] = {BuyHammer, BuySaw, BuyScraper, BuyShuffle, BuyHammer, BuyHammer, BuyHammer};
  const std::string action = "trade_" + LevelData::Instance()->KindForReports();
  // Stays alive until the function returns, so the saves for the payment and for the booster both
  // fall within it.
  const SaveManager::Together together;
  // With too few gems this has already opened the shop; nothing is given and the offer stays open.
  if (!Gems().TrySubtract(boosterData.Price, reasons[boosterData.Idx], true, action)) return;
  Amulets().IncreaseCurrentAmuletOwned(boosterData.Idx, boosterData.Amount, {}, action);
  Close();
  WrapperClass::LogEvent("Buy Boosters", {{"Boosters", boosterData.Name}});
}

void WBuyBoosters::OnAdsWatched() {
  const std::string gift = "ads_reward_" + LevelData::Instance()->KindForReports();
  // Passed as the text for a collection, not for an action, since nothing was paid. The single
  // hammer matches the 1 that Show displayed.
  Amulets().IncreaseCurrentAmuletOwned(boosterData.Idx, 1, gift);
  Close();
  WrapperClass::LogEvent("Watch Ads BoosterHammer");
  LevelData::Instance()->AddLevelSpendingData(LevelSpendingType::HammerAds, 1);
}
