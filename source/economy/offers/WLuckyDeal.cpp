#include "economy/offers/WLuckyDeal.h"

#include <any>

#include "economy/shop/ShopDataRow.h"
#include "engine/Classes.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"

static const Registered<WLuckyDeal> registered;

void WLuckyDeal::InitWithData(const std::any& data) {
  const ShopDataRow& row = *std::any_cast<const ShopDataRow*>(data);
  const bool isForLevels = row.Has("100_level");
  WrapperClass::LogEvent(isForLevels ? "Show 100 Levels Bundle" : "Show Decor Room Bundle");
  ShowOffer(row);
  SetText(*itemNameText, outside->translate("hot_deals", "Hot Deals"));
  CloseAfter(outside->translate("offer_ends_in", "Offer Ends In"), [isForLevels] {
    const PrivateData& player = SaveManager::playerData().privateData;
    return (isForLevels ? player.luckyDeal1EndDate : player.luckyDeal2EndDate) - outside->now();
  });
}

void WLuckyDeal::OnButtonClick(std::string_view name) {
  if (name != "show") return;
  Core::Instance()->windowManager->CloseActiveWindow(
      true, [] { Core::Instance()->windowManager->ShowWindow("Decor/WShop"); });
}
