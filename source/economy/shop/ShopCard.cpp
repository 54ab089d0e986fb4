/*
 * Fills one shop card from a ShopDataRow and answers the taps on its buttons. UpdateView keeps the
 * row's address and then fills marks, rewards and price, so it has to come before whatever reads
 * data. A row with time left also starts a repeat that rewrites the countdown each second, until
 * ShutDown hides the card and has the open shops list their rows anew. Real money is left to the
 * purchase manager, while coins and points are taken here. Both ways hand on ShopItemBuyClick,
 * through which the shop gives what was bought.
 */
#include "economy/shop/ShopCard.h"

#include <cmath>

#include "economy/currencies/CoinsManager.h"
#include "economy/currencies/PointsManager.h"
#include "economy/currencies/PriceButton.h"
#include "economy/shop/IAPManager.h"
#include "economy/shop/ShopRules.h"
#include "economy/shop/WShop.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/LayoutGroup.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/Text.h"
#include "engine/World.h"
#include "foundation/CooldownManager.h"
#include "foundation/DataTexts.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusData.h"
#include "foundation/EventBusType.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/TooltipManager.h"
#include "shell/language/RightToLeft.h"
#include "shell/widgets/RewardView.h"

template struct Registered<ShopCard>;

void ShopCard::Describe(Fields& f) {
  f("icon", icon)("reward", reward)("prize", prize)("description", description);
  f("price", price)("previousPrice", previousPrice)("points", points)("buyButton", buyButton);
  f("redeemButton", redeemButton)("noAds", noAds)("voucher", voucher)("extra", extra)("sticker", sticker)("tag", tag);
  f("countdown", countdown);
  f.Operation<&ShopCard::OnBuyButtonClick>("OnBuyButtonClick", this);
  f.Operation<&ShopCard::OnRedeemButtonClick>("OnRedeemButtonClick", this);
  f.Operation<&ShopCard::ShowPointsInfo>("ShowPointsInfo", this);
}

namespace {

// Shows a part when there is something to say, with all that it lies on.
void ShowPart(Text* part, const std::string& text) {
  // Templates may lack a part, so callers can pass their fields without a check of their own.
  if (!part) return;
  // A text whose object is named "Text" lies on a ground, and then the parent is switched so that
  // ground and text go together. Under another name the text's own object is switched.
  SceneObject* ground = part->object->name == "Text" ? part->object->Parent() : part->object;
  ground->SetActive(!text.empty());
  part->SetText(text);
  Utilities::CheckArabicMultiline(part);
}

std::string Translated(const std::string& key) {
  // An empty key gives an empty text, by which ShowPart hides the part. Otherwise the key itself,
  // made readable, is the fallback text.
  return key.empty() ? "" : outside->translate(key, Utilities::ToTitleCaseWithSpaces(key));
}

// The cast cuts off a fraction: 1500.9 counts as 1500.
std::string WholePrice(const ShopDataRow& row) { return Utilities::AddCommas(static_cast<int>(row.Price)); }

}  // namespace

void ShopCard::UpdateView(const ShopDataRow& row) {
  // The address is kept and not a copy, so the row must outlive the card. The shop passes rows
  // from ShopData::Rows().
  data = &row;
  if (icon) icon->sprite = Core::Instance()->PictureOf(row.Picture());
  ShowMarks();
  ShowRewards();
  ShowPrice();
  // Below 0 there is nothing to count down, while 0 still starts the repeat. The text itself is
  // first written by the repeat.
  if (countdown && ShopRules::TimeLeft(row) >= 0)
    ticking = Repeat(this, 0, 1, [this] { UpdateCountdownText(); }).RealTime();
}

void ShopCard::ShowMarks() {
  if (noAds) noAds->SetActive(data->NoAds);
  if (voucher) voucher->SetActive(!data->CashbackFrom.empty());
  // With an ExtraValue of 20 the fallback becomes "20%", a line break and "extra". With 0 the text
  // is dropped in the next line and the part is hidden.
  const std::string more =
      Utilities::Replace(outside->translate("percent_extra", "{0}%\nextra"), "{0}", std::to_string(data->ExtraValue));
  ShowPart(extra, data->ExtraValue > 0 ? more : "");
  ShowPart(sticker, Translated(data->Sticker));
  ShowPart(tag, Translated(data->PurpleTag));
  // Hidden until UpdateCountdownText fills it, so a row without an end shows no countdown.
  ShowPart(countdown, "");
}

// --- What it gives

void ShopCard::ShowRewards() {
  std::vector<RegularData> rewards = Utilities::ParseRegular(data->Items);
  const RegularType first = rewards.empty() ? RegularType::None : rewards.front().type;
  // Gems or seasonal currency make a headline only when they are the first reward. The first one
  // then leaves the list, or it would be shown a second time among the prizes.
  const bool hasHeadline = first == RegularType::Gem || first == RegularType::SeasonalCurrency;
  if (reward)
    ShowPart(reward, hasHeadline ? Utilities::GetIcon(rewards[0].texture) + " " + rewards[0].amountString : "");
  // This has to follow the headline, which reads rewards[0].
  if (hasHeadline) rewards.erase(rewards.begin());
  ShowPart(description, Translated(data->DescriptionText));
  // A description stands instead of the prizes, so the prize row is then filled from an empty
  // list.
  if (prize) ShowPrizes(data->DescriptionText.empty() ? rewards : std::vector<RegularData>());
}

// Few prizes are shown larger, in one row.
void ShopCard::ShowPrizes(const std::vector<RegularData>& prizes) {
  // One prize is shown at 1.5, two to five at 1.2, six or more at plain size.
  const float scale = prizes.size() == 1 ? 1.5f : prizes.size() <= 5 ? 1.2f : 1;
  auto* grid = prize->Parent()->Get<LayoutGroup>();
  // Five prizes get five columns to stay in one row. With four columns six prizes take two rows.
  grid->columns = prizes.size() == 5 ? 5 : 4;
  // The columns share the whole width: a grid 400 wide has cells of 100 with four columns and of
  // 80 with five.
  grid->cellSize.x = grid->object->Rect()->Size().x / static_cast<float>(grid->columns);
  FillRows(*prize, prizes, [scale](SceneObject& row, const RegularData& one) {
    row.SetLocalScale(scale);
    RewardView::Fill(row, one);
  });
}

// --- What it costs

void ShopCard::ShowPrice() {
  const bool isReal = data->Currency == ShopCurrency::real;
  if (buyButton) buyButton->object->SetActive(isReal);
  if (redeemButton) redeemButton->object->SetActive(!isReal);
  // Value only decides whether an earlier price is shown. The price itself is that of the row
  // named by ValueReference.
  ShowPart(previousPrice, data->Value > 0 ? Purchases().GetProductLocalizedPrice(data->ValueReference) : "");
  const std::string pointIcon = Utilities::GetIcon("point");
  if (isReal) {
    if (price) price->SetText(Purchases().GetProductLocalizedPrice(data->Id));
    // Here the points are what the purchase brings, hence the plus. In the next branch the same
    // part shows what the row costs.
    ShowPart(points, pointIcon + " +" + Utilities::AddCommas(Purchases().GetPoints(*data)));
  } else if (data->Currency == ShopCurrency::point) {
    ShowPart(points, pointIcon + " " + WholePrice(*data));
    redeemButton->object->GetBelow<Text>()->SetText(outside->translate("redeem", "Redeem"));
    // Cut to a whole number like the price shown and the points taken in Redeem: 99.5 asks for 99
    // points.
    PriceButton::SetAffordable(*redeemButton, Points().HasAmount(std::trunc(data->Price)));
  } else {
    ShowPart(points, "");
    redeemButton->object->GetBelow<Text>()->SetText(Utilities::GetIcon("money") + " " + WholePrice(*data));
    PriceButton::SetAffordable(*redeemButton, Coins().HasAmount(data->Price));
  }
}

void ShopCard::OnBuyButtonClick() {
  // Without data UpdateView has not run yet, and while a purchase runs a second tap must not start
  // another.
  if (isBlockClick || !data) return;
  // The card passes itself along so that its taps can be blocked, and the shop's callback so that
  // the purchase can be handed over once paid.
  Purchases().BuyIAP(data->Id, this, ShopItemBuyClick);
}

void ShopCard::OnRedeemButtonClick() {
  if (isBlockClick || !data) return;
  // Lives until the method ends, so it spans both the payment and the giving in ShopItemBuyClick.
  const SaveManager::Together together;
  if (data->Currency == ShopCurrency::money) {
    // When the coins can't be taken, nothing is logged or given.
    if (!Coins().TrySubtract(data->Price, true, "buy_shop")) return;
    WrapperClass::LogEvent("Shop_Money_" + data->Id);
    ShopItemBuyClick(*data);
  } else if (Points().HasAmount(std::trunc(data->Price))) {
    Redeem();
  } else {
    // Too few points bring up the explanation of how to collect them, and nothing is taken.
    ShowPointsInfo();
  }
}

// Points are exchanged at once; what comes day after day goes to the daily rewards.
void ShopCard::Redeem() {
  EventBus& bus = EventBus::Instance();
  if (data->Has("daily")) {
    // A daily row must have at least one item, since at(0) throws on an empty list. Only the first
    // is passed on.
    const RegularData daily = Utilities::ParseRegular(data->Items).at(0);
    bus.TriggerEvent(EventBusType::PURCHASE_DAILY_REWARD_ITEM,
                     EventBusData::DailyRewardData{data->Id, data->Id, daily.amount, daily.additionalData});
  }
  // The event brings back no result, so OnRedeemButtonClick checks beforehand that there are
  // enough points.
  bus.TriggerEvent(EventBusType::SUBSTRACT_CURRENCY_POINTS,
                   EventBusData::PointsManagerSubstractData{static_cast<int>(data->Price), true});
  WrapperClass::LogEvent((data->Has("daily") ? "redeem " : "Redeem Point ") + data->Id);
  // Comes last, because the shop answers by filling its sections anew or by closing, which can
  // replace this card.
  ShopItemBuyClick(*data);
}

// Reached by its registered name and from OnRedeemButtonClick. The tooltip takes its place from
// the points text, so a card that calls this needs one.
void ShopCard::ShowPointsInfo() {
  TooltipManager& tooltips = Tooltips();
  tooltips.HideTooltipImmediately();
  tooltips.ShowTooltip({},
                       outside->translate("reward_point_info",
                                          "Collect Reward Points from every purchase and exchange them for surprise "
                                          "rewards!"),
                       points->object->Position() + Vector2{0, 1.35f}, TooltipArrow::BOTTOM, 500, 0.5f, 4,
                       TooltipTheme::Black);
}

// --- Time

void ShopCard::UpdateCountdownText() {
  const double left = ShopRules::TimeLeft(*data);
  // At exactly 0 the countdown is still written; the card goes at the first value below.
  if (left < 0) return ShutDown();
  // The pieces are handed over one by one, not joined, so that they can be put in order for
  // languages read from right to left.
  ShowPart(countdown, Utilities::InReadingOrder({outside->translate("offer_ends_in", "Offer Ends In"), " ",
                                                 CooldownManager::GetCooldownTextFromTimeLeft(left)}));
}

void ShopCard::ShutDown() {
  // Stops the repeat that led here, or the hidden card would shut down again each second.
  ticking.Kill();
  object->SetActive(false);
  for (WShop* shop : World::FindAll<WShop>()) shop->UpdateView();
}
