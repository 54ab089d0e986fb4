/*
 * Shows the cheaper offer that a purchase opened, with its price before and after, and names both
 * products. The offer's row comes in through InitWithData, which also looks up the row it was
 * earned by; the button then leads to the shop's special offers.
 */
#include "economy/offers/WCashbackOffer.h"

#include <any>
#include <cmath>

#include "economy/shop/ShopData.h"
#include "economy/shop/StoreService.h"
#include "economy/shop/WShop.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"

template struct Registered<WCashbackOffer>;

void WCashbackOffer::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("iconImage", iconImage)("priceBefore", priceBefore)("priceAfter", priceAfter)("descText", descText);
}

void WCashbackOffer::InitWithData(const std::any& data) {
  // The cast throws unless the data holds exactly a const ShopDataRow*.
  const ShopDataRow& offer = *std::any_cast<const ShopDataRow*>(data);
  const ShopDataRow& source = *ShopData::Find(offer.CashbackFrom);
  iconImage->sprite = Core::Instance()->PictureOf(offer.Picture());
  priceBefore->SetText(StoreProduct{offer.Id, offer.Value}.PriceText());
  priceAfter->SetText(StoreProduct{offer.Id, offer.Price}.PriceText());

  // From 9.99 to 7.99 saves 2 and takes the first text; from 9.99 to 4.99 saves 5 and takes the
  // second.
  std::string text = offer.Value - offer.Price < 3
                         ? outside->translate("cashback_voucher_info", "You bought {0}. For a day, {2} costs less!")
                         : outside->translate("cashback_voucher_info_2", "You bought {0}. For a day, {2} costs less!");
  text = Utilities::Replace(text, "{0}", source.LocalizedName());
  // The default texts have no {1}, but a translation may use it: a price of 4.99 becomes 5.
  text = Utilities::Replace(text, "{1}", std::to_string(static_cast<int>(std::ceil(source.Price))));
  SetText(*descText, Utilities::Replace(text, "{2}", offer.LocalizedName()));
  WrapperClass::LogEvent("Show CashbackOffer", {{"Offer", offer.Id}});
}

// The shop may lie behind: it was bought there. It shows where the offer stands.
void WCashbackOffer::OnButtonClick(std::string_view name) {
  if (name != "ok") return;
  Windows().CloseActiveWindow(true, [] {
    const WindowManager& windows = Windows();
    // An open shop jumps to the category, so no second one is opened over it.
    if (!windows.IsWindowCurrentlyActive("WShop")) return WShop::OpenAt(ShopCategories::Special);
    windows.CurrentActiveWindow()->Get<WShop>()->JumpToCategory(ShopCategories::Special);
    WrapperClass::LogEvent("Show Window Shop");
  });
}
