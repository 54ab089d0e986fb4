/*
 * Shows what was bought and holds the contents back until the window closes. InitWithData keeps a
 * copy of the data for that moment. OnWindowClosed then gives the contents, asks for a cashback
 * offer, refreshes the shop and opens the offer's window, in that order.
 */
#include "economy/shop/WPurchaseSuccess.h"

#include "economy/offers/CashbackOffer.h"
#include "economy/shop/ShopDataRow.h"
#include "economy/shop/WShop.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "shell/Core.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WindowManager.h"

template struct Registered<WPurchaseSuccess>;

void WPurchaseSuccess::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("icon", icon)("descText", descText)("pointIcon", pointIcon)("noAdsIcon", noAdsIcon);
}

void WPurchaseSuccess::InitWithData(const std::any& data) {
  // The window must be opened with a WPurchaseSuccessData, as any_cast throws on another type.
  purchaseData = std::any_cast<const WPurchaseSuccessData&>(data);
  const ShopDataRow& row = *purchaseData.shopData;
  icon->sprite = Core::Instance()->PictureOf(row.Picture());
  SetText(*descText, purchaseData.alreadyPurchased
                         ? outside->translate("already_bought", "You bought this before. Here it is!")
                         : Utilities::Replace(outside->translate("successfully_purchased", "You bought {0}!"), "{0}",
                                              row.LocalizedName()));
  pointIcon->SetActive(row.Id == "monthly_pass");
  noAdsIcon->SetActive(row.NoAds);
}

void WPurchaseSuccess::OnWindowClosed() {
  // The callback is taken out of the data before it runs, so it isn't kept for a second call.
  std::exchange(purchaseData.PurchaseComplete, {})();
  const ShopDataRow* offer = CashbackOffer::Instance().CheckToActivateOffer(purchaseData.shopData->Id);
  // Comes after the giving and the cashback check, so that the shop lists its rows by their
  // outcome. Without a shop behind there is nothing to refresh.
  if (purchaseData.wShop) purchaseData.wShop->UpdateView();
  if (offer) Windows().ShowWindow("Decor/WCashbackOffer", offer);
}
