/*
 * Runs a sale that opens on a dark shape of one piece of furniture and a button that plays an ad.
 * InitWithData works out the lowered price and hides the picture, and OnWindowOpen fades the shape
 * in. Once the ad is granted, AdsGranted sets alreadyWatchAds and starts Reveal, which shows
 * colours, name and price. From then on the same button leads to Buy instead of another ad.
 */
#include "freedecor/WFreeDecorPromo.h"

#include "economy/currencies/GemsManager.h"
#include "economy/currencies/PriceButton.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/RecordMirror.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "freedecor/FreeDecorData.h"
#include "services/WrapperClass.h"
#include "shell/windows/WConfirmation.h"
#include "shell/windows/WindowManager.h"

template struct Registered<WFreeDecorPromo>;

void WFreeDecorPromo::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("freeDecorImage", freeDecorImage)("freeDecorNameText", freeDecorNameText)("descText", descText);
  f("saleTag", saleTag)("saleTagText", saleTagText)("questionMarkText", questionMarkText)("lightImage", lightImage);
  f("buyButton", buyButton)("buyText", buyText)("originalPriceText", originalPriceText);
}

namespace {

constexpr int discount = 30;  // per cent

std::string WithDiscount(const char* key, const char* fallback) {
  return Utilities::Replace(outside->translate(key, fallback), "{0}", std::to_string(discount));
}

std::string InGems(int price) { return Utilities::GetIcon("gem") + " " + std::to_string(price); }

}  // namespace

// The next sale has to wait.
void WFreeDecorPromo::OnCreate() {
  constexpr double minutesBetween = 30;
  // Set as soon as the window is created, so the wait runs whether or not the player watches the
  // ad or buys.
  SaveManager::privateData().timeToShowFreeDecorPromo = outside->now().AddMinutes(minutesBetween);
  SetText(*descText,
          WithDiscount("mystery_sale_desc", "Watch a short video to buy this furniture at {0} % discounted price!"));
  saleTagText->SetText(WithDiscount("percent_off", "{0}%\nOFF"));
  buyText->SetText(outside->translate("mystery_sale_button", "Get Mystery Sale"));
  PriceButton::SetLook(*buyButton, "YellowButton");
}

void WFreeDecorPromo::InitWithData(const std::any& data) {
  freeDecorDataRow = std::any_cast<const FreeDecorDataRow&>(data);
  // The cast drops fractions, in the player's favour: a price of 25 gives 25 * 70 / 100 = 17.5, so
  // 17 gems.
  discountPrice = static_cast<int>(freeDecorDataRow.BuyPrice * (100 - discount) / 100);
  freeDecorImage->sprite = FreeDecorData::Instance()->Picture(freeDecorDataRow.Id() + "_preview");
  // Black and fully transparent. OnWindowOpen raises only the alpha, which leaves a black shape
  // until Reveal brings the colours.
  freeDecorImage->color = {0, 0, 0, 0};
  freeDecorNameText->SetText(freeDecorDataRow.ShownName());
  originalPriceText->SetText(InGems(static_cast<int>(freeDecorDataRow.BuyPrice)));
  saleTag->SetLocalScale(0);
}

void WFreeDecorPromo::OnWindowOpen() {
  TweenAlpha(freeDecorImage->object, 1, 1);
  TweenScale(saleTag, 1, 0.5f).Ease(Ease::OutBack);
}

// The shadow turns into the piece.
void WFreeDecorPromo::AdsGranted() {
  alreadyWatchAds = true;
  WrapperClass::LogEvent("Watch FreeDecorPromo Ad");
  StartRoutine(Reveal());
}

Routine<> WFreeDecorPromo::Reveal() {
  questionMarkText->SetActive(false);
  TweenColor(freeDecorImage->object, {}, 1);
  lightImage->SetActive(true);
  freeDecorNameText->object->SetActive(true);
  SetText(*descText, outside->translate("mystery_sale_desc_2", "This offer is gone when you close this window"));
  // The button shrinks to nothing first, so its look and text change from ad to price while it
  // can't be seen.
  co_await TweenScale(buyButton->object, 0, 0.4f).Ease(Ease::InBack);
  PriceButton::SetAffordable(*buyButton, Gems().GetValue() >= discountPrice);
  buyText->SetText(InGems(discountPrice));
  originalPriceText->object->SetActive(true);
  co_await TweenScale(buyButton->object, 1, 0.4f).Ease(Ease::OutBack);
}

void WFreeDecorPromo::OnButtonClick(std::string_view name) {
  if (name == "close") {
    // Closing loses the offer, so the window goes only when the player confirms.
    Windows().ShowWindow(
        "AllScene/WConfirmation",
        WConfirmationData{.title = outside->translate("mystery_sale", "Mystery Sale"),
                          .description = outside->translate("mystery_sale_question", "Let this offer go?"),
                          .confirmAction = {this, [this] { CloseWindow(); }},
                          .isWayBack = true});
    return;
  }
  if (alreadyWatchAds) return Buy();
  // The callback is in place before the ad starts, so that the grant finds it.
  WrapperClass::SetOnRewardGranted({this, &WFreeDecorPromo::AdsGranted});
  WrapperClass::ShowAd(AdsID::Neutral, AdsTarget::FreeDecorPromo);
}

void WFreeDecorPromo::Buy() {
  const SaveManager::Together together;
  const std::string piece = "free_decor:1 " + freeDecorDataRow.Id();
  // Whether the piece can be had is asked first, so no gems are taken when it can't. If either
  // check fails the window stays open, and the offer with it.
  if (!FreeDecorData::Instance()->CanGetFreeDecor(piece) ||
      !Gems().TrySubtract(discountPrice, GemSpending::FreeDecorPromo, true, "furniture_promo"))
    return;
  CloseWindow();
  FreeDecorData::Instance()->AddFreeDecorItem(piece, true);
  RecordMirror::NoteDeed(RecordMirror::Deed::Work);  // it was paid for
  WrapperClass::LogEvent("Buy Discount Furniture");
}
