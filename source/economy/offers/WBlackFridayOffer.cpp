/*
 * Announces a sale that lasts one day, with the discounts of three shop rows and a countdown to
 * its end, and leads to the special offers in the shop. The check at the end opens it as a home
 * pop-up within that day.
 */
#include "economy/offers/WBlackFridayOffer.h"

#include "economy/shop/ShopData.h"
#include "economy/shop/WShop.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "shell/widgets/Countdown.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/HomePopUp.h"

template struct Registered<WBlackFridayOffer>;

void WBlackFridayOffer::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("timeLeftText", timeLeftText)("special1Disc", special1Disc)("special2Disc", special2Disc);
  f("special3Disc", special3Disc);
}

void WBlackFridayOffer::OnFirstFrame() {
  const auto show = [](Text& disc, const char* id) {
    const std::string sale = std::to_string(ShopData::Find(id)->Sale);
    // A Sale of 40 gives "40%" above "OFF" in the default text.
    SetText(disc, Utilities::Replace(outside->translate("percent_off", "{0}%\nOFF"), "{0}", sale));
  };
  show(*special1Disc, "special_1");
  show(*special2Disc, "special_3");
  show(*special3Disc, "special_2");
  // The same midnight ends the pop-up's day below; the two must change together.
  Countdown::On(*timeLeftText)
      .ShowUntil(DateTime(2021, 11, 27), {}, outside->translate("offer_ends_in", "Offer ends in"));
}

void WBlackFridayOffer::OnButtonClick(std::string_view name) {
  if (name == "shop") Windows().CloseActiveWindow(true, [] { WShop::OpenAt(ShopCategories::Special); });
}

static void ShowIfOn() {
  const DateTime start(2021, 11, 26);
  // The start itself counts, the midnight a day later doesn't.
  if (outside->now() >= start && outside->now() < start.AddDays(1)) HomePopUp::Open("Decor/WBlackFridayOffer");
}
static const HomePopUp blackFridayPopUp("black friday", &ShowIfOn);
