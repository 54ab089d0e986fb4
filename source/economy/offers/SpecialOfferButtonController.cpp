/*
 * Shows the button of the running special offer and leads to its place in the shop. It listens
 * before it asks for an offer, so that one announced in that call is seen.
 */
#include "economy/offers/SpecialOfferButtonController.h"

#include "economy/offers/SpecialOfferManager.h"
#include "economy/shop/ShopDataRow.h"
#include "economy/shop/WShop.h"
#include "engine/Classes.h"
#include "shell/Core.h"

static const Registered<SpecialOfferButtonController> registered;

void SpecialOfferButtonController::OnFirstFrame() {
  Hide();
  SpecialOfferManager& offers = *Core::Instance()->specialOfferManager;
  offers.OnSpecialOfferActivated.Add(this, &SpecialOfferButtonController::RenderOffer);
  offers.OnSpecialOfferBought.Add(this, [this](const ShopDataRow&) { Hide(); });
  offers.ActivateAvailableOfferForButtonID();
}

void SpecialOfferButtonController::RenderOffer(const ShopDataRow& row) {
  // The row is held by reference and must outlive the countdown.
  ShowFor([&row] { return Core::Instance()->specialOfferManager->GetOfferTimeLeft(row); });
}

void SpecialOfferButtonController::OnClick() { WShop::OpenAt(ShopCategories::Special); }
