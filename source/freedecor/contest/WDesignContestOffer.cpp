#include "freedecor/contest/WDesignContestOffer.h"

#include "economy/shop/ShopCard.h"
#include "economy/shop/ShopData.h"
#include "economy/shop/WShop.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "services/WrapperClass.h"

static const Registered<WDesignContestOffer> registered;

void WDesignContestOffer::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("card", card);
}

void WDesignContestOffer::OnFirstFrame() {
  if (const ShopDataRow* pack = ShopData::Find("dreamvaza_pack_2")) card->UpdateView(*pack);
  WrapperClass::LogEvent("Show DesignContest Offer");
}

void WDesignContestOffer::OnButtonClick(std::string_view) {
  CloseWindow();
  WShop::OpenAt(ShopCategories::Special);
}
