/*
 * Sells the running special offer, and decides at home when offers begin and which one pops up.
 * The window takes a shop row, shows its prices and saving, and counts down the time that the
 * offer manager reports for it. Buying goes through the purchase manager, which blocks further
 * taps meanwhile. The home button leads to the shop rather than to this window.
 */
#include "economy/offers/WOfferIAP.h"

#include <any>

#include "economy/offers/MonthlyPassOffer.h"
#include "economy/offers/SpecialOfferManager.h"
#include "economy/shop/IAPManager.h"
#include "economy/shop/WShop.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/RunState.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "shell/Feature.h"
#include "vaza/home/HomeButton.h"
#include "vaza/home/HomePopUp.h"

template struct Registered<WOfferIAP>;

void WOfferIAP::Describe(Fields& f) {
  OfferWindow::Describe(f);
  f("priceText", priceText)("valueText", valueText)("ribbonText", ribbonText);
}

void WOfferIAP::InitWithData(const std::any& data) {
  currentOffer = std::any_cast<const ShopDataRow*>(data);
  const ShopDataRow& row = *currentOffer;
  ShowOffer(row);
  // A row named Starter Pack is looked up as shop_bundle_starter_pack, and its plain name stands
  // in when there is no translation.
  const std::string key = "shop_bundle_" + Utilities::Replace(Utilities::ToLower(row.Name), " ", "_");
  SetText(*itemNameText, outside->translate(key, row.Name));
  priceText->SetText(Purchases().GetProductLocalizedPrice(row.Id));
  valueText->SetText(Purchases().GetProductLocalizedPrice(row.ValueReference));
  SetText(*ribbonText,
          Utilities::Replace(outside->translate("percent_off", "{0}%\nOFF"), "{0}", std::to_string(row.Sale)));
  // The reference leads to the row that was passed in, not to a local, so the countdown can go on
  // using it after this method returns. The row has to outlive the window.
  CloseAfter(outside->translate("offer_ends", "Offer ends"), [&row] { return SpecialOffers().GetOfferTimeLeft(row); });
}

// The time may run out while the player pays, which closes the window.
void WOfferIAP::OnButtonClick(std::string_view name) {
  if (name != "pay" || isBlockClick) return;
  IAPManager* purchases = &Purchases();
  purchases->BuyIAP(currentOffer->Id, this, {purchases, [purchases, self = Ref(this)](const ShopDataRow& row) {
                                               // Giving comes first and doesn't depend on the
                                               // window, which may already be closed when the
                                               // payment arrives.
                                               purchases->GivePurchase(row);
                                               if (self) self->CloseWindow();
                                             }});
}

// --- At home

namespace {

// Without an active offer this is 0, which also keeps the button away, since it is wanted only
// above 0.
double TimeLeft() {
  const ShopDataRow* offer = SpecialOffers().currentActiveOffer;
  return offer ? SpecialOffers().GetOfferTimeLeft(*offer) : 0;
}

const HomeButton specialOfferButton({.name = "Special Offer",
                                     .place = HomeButton::Right,
                                     .order = 40,
                                     .icon = "starter_pack",
                                     .isWanted = [] { return TimeLeft() > 0; },
                                     .tap = [] { WShop::OpenAt(ShopCategories::Special); },
                                     .label = [] { return HomeButton::TimeLeft(TimeLeft()); }});

// The pass comes first, since no special offer begins beside it.
void BeginOffers() {
  MonthlyPassOffer::Instance().CheckForOfferToActivate();
  SpecialOffers().ActivateAvailableOfferForButtonID();
}
const Feature offersFeature("offers", {.onHomeVisit = &BeginOffers,
                                       .onRecordReplaced = [] { SpecialOffers().OnRecordReplaced(); }});

void ShowOffer() {
  // It becomes true only when a pop-up really opened, so a refused one is tried again at a later
  // call. While the pass is active, the special offer isn't considered at all.
  static RunState<bool> wasShown;
  if (*wasShown || !HomePopUp::IsVisit(3, 1)) return;
  if (MonthlyPassOffer::Instance().IsActive())
    *wasShown = HomePopUp::Open("Decor/WMonthlyPassOffer");
  else if (SpecialOffers().ShouldShow())
    *wasShown = HomePopUp::Open("Decor/WOfferIAP", SpecialOffers().currentActiveOffer);
}
const HomePopUp specialOfferPopUp("special offer", &ShowOffer);

}  // namespace
