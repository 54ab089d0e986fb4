#include "economy/offers/WAdsRemoveOffer.h"

#include "economy/shop/ShopDataRow.h"
#include "economy/shop/WShop.h"
#include "engine/Classes.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"

static const Registered<WAdsRemoveOffer> registered;

void WAdsRemoveOffer::OnFirstFrame() { WrapperClass::LogEvent("Show Offer RemoveAds"); }

void WAdsRemoveOffer::OnButtonClick(std::string_view name) {
  if (name == "shop")
    Core::Instance()->windowManager->CloseActiveWindow(true, [] { WShop::OpenAt(ShopCategories::Bundles); });
}
