/*
 * Presents the monthly pass with its price, the price it is compared with and the time left, and
 * passes a purchase on to the purchase manager. The first frame fills in the texts and shrinks
 * gems and rewards to nothing; opening the window then animates them in. A button at home shows
 * the same time left and opens the window.
 */
#include "economy/offers/WMonthlyPassOffer.h"

#include "economy/offers/MonthlyPassOffer.h"
#include "economy/shop/IAPManager.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Random.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "events/daily/WBonus.h"
#include "foundation/Outside.h"
#include "shell/language/RightToLeft.h"
#include "shell/widgets/Countdown.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/HomeButton.h"

template struct Registered<WMonthlyPassOffer>;

void WMonthlyPassOffer::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("priceText", priceText)("priceBeforeText", priceBeforeText)("timeLeftText", timeLeftText);
  f("fallingGems", fallingGems)("gemMountain", gemMountain)("rewards", rewards);
}

void WMonthlyPassOffer::OnFirstFrame() {
  const ShopDataRow& pass = MonthlyPassOffer::GetDataRow();
  const IAPManager& store = Purchases();
  priceText->SetText(store.GetProductLocalizedPrice(pass.Id));
  priceBeforeText->SetText(store.GetProductLocalizedPrice(pass.ValueReference));
  Countdown::On(*timeLeftText)
      .Show([] { return MonthlyPassOffer::Instance().GetOfferTimeLeft(); }, {this, [this] { CloseWindow(); }},
            Utilities::InReadingOrder({outside->translate("time_left", "Time left"), ":"}));
  // The tweens of OnWindowOpen grow these back to full size, so they have to start from zero.
  for (SceneObject* reward : rewards) reward->SetLocalScale(0);
  for (SceneObject* gem : fallingGems->Children()) gem->SetLocalScale(0);
}

void WMonthlyPassOffer::OnWindowOpen() {
  float delay = 0;
  for (SceneObject* gem : fallingGems->Children()) {
    gem->SetLocalPosition({Random::Range(-300.f, 300.f), 350});
    // Each gem grows for 0.35 seconds and then falls for 0.5. The third one, with a delay of 0.2,
    // starts to fall at 0.55 and lands at 1.05.
    TweenScale(gem, 1, 0.35f).Delay(delay);
    TweenY(gem, -350, 0.5f).Delay(delay + 0.35f).Ease(Ease::OutSine);
    delay += 0.1f;
  }
  TweenY(gemMountain, gemMountain->LocalPosition().y + 225, 1.2f).Delay(0.8f);
  // The rewards start at a fixed time, however many gems there are. The heap is still rising then,
  // until 0.8 + 1.2 = 2 seconds.
  delay = 1.5f;
  for (SceneObject* reward : rewards) {
    TweenScale(reward, 1, 0.75f).Delay(delay).Ease(Ease::OutElastic);
    delay += 0.35f;
  }
}

// The time may run out while the player pays, which closes the window.
void WMonthlyPassOffer::OnButtonClick(std::string_view name) {
  if (name != "buy" || isBlockClick) return;
  IAPManager* purchases = &Purchases();
  purchases->BuyIAP(MonthlyPassOffer::GetDataRow().Id, this,
                    {purchases, [purchases, self = Ref(this)](const ShopDataRow& pass) {
                       // The handler is bound to the purchase manager, so a payment that arrives
                       // after the window has gone is still given. Only closing needs the window,
                       // hence the test of self.
                       purchases->GivePurchase(pass);
                       if (self) self->CloseWindow();
                       Windows().ShowWindow("Decor/WBonus", WBonusData{.tabIdx = 1});
                     }});
}

// --- Its button at home

namespace {

MonthlyPassOffer& Offer() { return MonthlyPassOffer::Instance(); }

const HomeButton monthlyPassButton({.name = "Monthly Pass",
                                    .place = HomeButton::Right,
                                    .order = 30,
                                    .icon = "monthly_pass",
                                    .isWanted = [] { return Offer().IsActive() && Offer().GetOfferTimeLeft() > 0; },
                                    .label = [] { return HomeButton::TimeLeft(Offer().GetOfferTimeLeft()); },
                                    .window = "Decor/WMonthlyPassOffer"});

}  // namespace
