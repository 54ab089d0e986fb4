/*
 * Fills a window from a shop row and closes it when the offer's time is over. The first item gets
 * the main text, and the rest get rows copied from a template.
 */
#include "economy/offers/OfferWindow.h"

#include "economy/shop/ShopDataRow.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rows.h"
#include "engine/Text.h"
#include "foundation/RewardTexts.h"
#include "foundation/Utilities.h"
#include "shell/Core.h"
#include "shell/widgets/Countdown.h"
#include "shell/widgets/RewardView.h"
#include "shell/windows/WindowController.h"

void OfferWindow::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("iapImage", iapImage)("itemNameText", itemNameText)("mainItemText", mainItemText);
  f("itemTemplate", itemTemplate)("offerEndText", offerEndText);
}

void OfferWindow::ShowOffer(const ShopDataRow& row) {
  iapImage->sprite = Core::Instance()->PictureOf(row.Picture());
  std::vector<RegularData> items = Utilities::ParseRegular(row.Items);
  // An empty list throws here, so a row needs at least one item.
  mainItemText->SetText(Utilities::GetIcon(items.at(0).texture) + " " + items[0].amountString);
  items.erase(items.begin());
  FillRows(*itemTemplate, items, RewardView::Fill);
}

void OfferWindow::CloseAfter(std::string words, std::function<double()> timeLeft) {
  Countdown::On(*offerEndText)
      .Show(std::move(timeLeft), {this, [this] { StartRoutine(CloseOnceOpen()); }}, std::move(words));
}

Routine<> OfferWindow::CloseOnceOpen() {
  // The time can end while the window still opens: a frame lets its tween begin, and the wait then
  // lasts until that is done.
  co_await NextFrame();
  co_await While([this] { return Controller()->IsTweening(); });
  CloseWindow();
}
