#include "economy/offers/WIAPChest.h"

#include "economy/offers/IAPChest.h"
#include "economy/shop/IAPManager.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"

static const Registered<WIAPChest> registered;

void WIAPChest::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("currentCollectedText", currentCollectedText)("buyText", buyText);
}

void WIAPChest::OnFirstFrame() {
  const IAPChest& chest = IAPChest::Instance();
  if (!chest.HasActiveOffer()) return CloseWindow();
  currentCollectedText->SetText(std::to_string(chest.CurrentOfferProgress()));
  SetText(*buyText, outside->translate("open", "Open") + "\n" +
                        Core::Instance()->iapManager->GetProductLocalizedPrice(chest.currentActiveOffer->Id));
}

void WIAPChest::OnButtonClick(std::string_view name) {
  if (name != "buy" || isBlockClick || !IAPChest::Instance().CanOpen()) return;
  Core::Instance()->iapManager->BuyIAP(IAPChest::Instance().currentActiveOffer->Id, this,
                                       {this, [](const ShopDataRow&) {
                                          Core::Instance()->windowManager->CloseActiveWindow(
                                              true, [] { IAPChest::Instance().ShowChestOpen(); });
                                        }});
}
