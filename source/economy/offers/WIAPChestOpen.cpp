/*
 * Shows the gem amount of the active chest offer, then gives the purchase on a claim and closes.
 */
#include "economy/offers/WIAPChestOpen.h"

#include "economy/offers/IAPChest.h"
#include "economy/shop/IAPManager.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Text.h"
#include "foundation/Utilities.h"

template struct Registered<WIAPChestOpen>;

void WIAPChestOpen::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("amountText", amountText);
}

void WIAPChestOpen::OnFirstFrame() {
  const IAPChest& offer = IAPChest::Instance();
  chest = offer.currentActiveOffer;
  amountText->SetText(Utilities::GetIcon("gem") + " " + std::to_string(offer.Target()));
}

void WIAPChestOpen::OnButtonClick(std::string_view name) {
  if (name != "claim") return;
  // The row kept from the first frame is given, whatever offer is active by now.
  if (chest) Purchases().GivePurchase(*chest);
  CloseWindow();
}
