/*
 * Offers the way to the shop's bundles to players who have seen at least three interstitial ads in
 * this run and still get them.
 */
#include "economy/offers/WAdsRemoveOffer.h"

#include "economy/shop/ShopDataRow.h"
#include "economy/shop/WShop.h"
#include "engine/Classes.h"
#include "engine/RunState.h"
#include "services/WrapperClass.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/HomePopUp.h"

template struct Registered<WAdsRemoveOffer>;

void WAdsRemoveOffer::OnFirstFrame() { WrapperClass::LogEvent("Show Offer RemoveAds"); }

void WAdsRemoveOffer::OnButtonClick(std::string_view name) {
  if (name == "shop") Windows().CloseActiveWindow(true, [] { WShop::OpenAt(ShopCategories::Bundles); });
}

// For those who have seen many in this run.
static void OfferIt() {
  constexpr int adsToBeTired = 3;
  static RunState<bool> wasShown;
  // wasShown takes the result of Open, so an attempt that returns false can be repeated on a later
  // visit, while a successful one is the last of the run.
  if (!*wasShown && HomePopUp::IsVisit(4, 1) && *DecorSceneController::interstitialAdsShowedCount >= adsToBeTired &&
      !WrapperClass::NoAdsStatus())
    *wasShown = HomePopUp::Open("Decor/WAdsRemoveOffer");
}
static const HomePopUp adsRemovalPopUp("ads removal", &OfferIt);
