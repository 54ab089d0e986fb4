/*
 * Builds the shop window: rows that ShopRules shows are grouped into sections, and each section
 * gets its cards and a button in the bar. UpdateView does this from scratch and is run again after
 * purchases and when a card's time is over, with KeepPlace holding the strip where it was.
 * FollowStrip and JumpToCategory keep strip and bar in step through the shared index current.
 * Cards report what is paid to OnItemBought, which decides how the contents reach the player. The
 * home button shows when the next offer ends.
 */
#include "economy/shop/WShop.h"

#include <algorithm>
#include <any>

#include "economy/currencies/CoinsManager.h"
#include "economy/currencies/GemsManager.h"
#include "economy/currencies/GlobalPanelController.h"
#include "economy/currencies/PointsManager.h"
#include "economy/currencies/PriceButton.h"
#include "economy/offers/IAPChest.h"
#include "economy/shop/IAPManager.h"
#include "economy/shop/ShopCard.h"
#include "economy/shop/ShopData.h"
#include "economy/shop/ShopRules.h"
#include "economy/shop/WPurchaseSuccess.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/EnumNames.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/LayoutGroup.h"
#include "engine/Log.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/Screen.h"
#include "engine/ScrollView.h"
#include "engine/Sprite.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "events/daily/WBonus.h"
#include "foundation/CooldownManager.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "shell/PanelController.h"
#include "shell/TooltipManager.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/HomeButton.h"

template struct Registered<WShop>;

void WShop::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("topPanel", topPanel)("bottomPanel", bottomPanel)("gemsPanel", gemsPanel)("coinsPanel", coinsPanel);
  f("pointsPanel", pointsPanel)("strip", strip)("section", section)("categoryButton", categoryButton);
}

// --- Opening and closing

void WShop::OpenAt(ShopCategories category) {
  // The window is still sliding in at this point, so JumpToCategory puts the jump off until it is
  // in.
  Windows().ShowWindow("Decor/WShop")->Get<WShop>()->JumpToCategory(category);
}

void WShop::OnCreate() {
  Gems().SetPanel(gemsPanel, true, true);
  Coins().SetPanel(coinsPanel, true, true);
  Points().SetPanel(pointsPanel, true, true);
  WrapperClass::LogEvent("Show Window Shop");
  LoyaltyFunctions::TrackStoreImpression();
}

// It fills the room between roof and counter. On a high screen its cards are larger, as long as a section with six
// packs of gems fits, and then higher.
void WShop::FitStrip() {
  constexpr float roofAndCounter = 318, lowest = 807, largest = 1.25f;
  const Vector2 room = object->Rect()->Size() - Vector2{0, roofAndCounter};
  // A room 968.4 high gives a scale of 1.2. One 1200 high would give about 1.49 and is held at
  // 1.25, and one 700 high stays at 1.
  const float scale = std::clamp(room.y / lowest, 1.f, largest);
  strip->object->SetLocalScale(scale);
  // Divided by the scale, so that the scaled strip covers the room exactly: 968.4 / 1.2 is 807,
  // and 807 * 1.2 is 968.4 again.
  strip->object->Rect()->SetSize(room / scale);
}

void WShop::OnFirstFrame() {
  // The strip gets its size before UpdateView fills it and places are worked out from it.
  FitStrip();
  Screen::changed.Add(this, &WShop::FitStrip);
  UpdateView();
  topPanel->TweenIn();
  // Until the bottom panel has come in, JumpToCategory only waits.
  bottomPanel->TweenIn({this, [this] { isIn = true; }});
  Repeat(this, 0.1f, 0.1f, [this] { FollowStrip(); }).RealTime();
}

void WShop::OnDestroy() { LoyaltyFunctions::TrackStoreExit(); }

void WShop::OnButtonClick(std::string_view name) {
  if (name != "close") return;
  closeAction();
  CloseWindow();
}

// --- Sections

void WShop::UpdateView() {
  // An open tooltip may belong to a card that is about to be replaced.
  Tooltips().HideTooltipImmediately();
  // The old sections are kept aside, because KeepPlace compares their places with the new ones.
  const std::vector<Section> before = std::exchange(sections, {});
  const bool ownsMuchFurniture = SaveManager::privateData().freeDecorSaveDatas.size() >= 10;
  for (const ShopDataRow& row : ShopData::Rows()) {
    if (!ShopRules::IsShown(row)) continue;
    auto place = std::ranges::find(sections, row.Category, &Section::category);
    // The first row of a category opens its section at the end of the list; the sort below puts
    // the sections in order.
    if (place == sections.end()) place = sections.insert(place, {row.Category, {}});
    // Who owns much furniture sees the largest pack of it first.
    const bool comesFirst = ownsMuchFurniture && row.Has("dreamvaza_pack");
    place->rows.insert(comesFirst ? place->rows.begin() : place->rows.end(), &row);
  }
  // By the order of the enum, which is the order in the shop. It has to be done before the rows
  // are filled, as buttons and sections are made in the order of this list.
  std::ranges::sort(sections, {}, &Section::category);
  // FillRows hands out const sections. The distance from the start of the list gives the index of
  // the same one to write to, which works because sections itself is passed and not a copy.
  FillRows(*section, sections,
           [this](SceneObject& made, const Section& each) { FillSection(made, sections[&each - sections.data()]); });
  FillRows(*categoryButton, sections,
           [this](SceneObject& made, const Section& each) { FillButton(made, sections[&each - sections.data()]); });
  // Needs the objects and buttons that the two fillings have just stored.
  KeepPlace(before);
}

// What the player looks at stays there, though sections beside it come and go.
void WShop::KeepPlace(const std::vector<Section>& before) {
  int shown = 0;
  // Set to -1 so that Highlight below doesn't stop at an unchanged index: the buttons were filled
  // anew and need their looks.
  if (const int seen = std::exchange(current, -1); seen < std::ssize(before)) {
    const auto place = std::ranges::find(sections, before[seen].category, &Section::category);
    if (place != sections.end()) {
      // Laid out at once, because the next step reads the new places.
      strip->content->Get<LayoutGroup>()->LayOutNow();
      // If the section stood at 900 and now stands at 600, the content moves by 300 to the right
      // and the section stays where it was on the screen.
      strip->content->Rect()->anchoredPosition.x +=
          before[seen].object->LocalPosition().x - place->object->LocalPosition().x;
      shown = static_cast<int>(place - sections.begin());
    }
  }
  // When the section is gone, the first one is highlighted.
  Highlight(shown);
}

namespace {

struct Look {
  const char* title;
  const char* card;
};
Look LookOf(ShopCategories category) {
  switch (category) {
    case ShopCategories::Seasonal: return {"shop_title_bg_red", "sparkling_bg_orange"};
    case ShopCategories::Special: return {"shop_title_bg_yellow", "sparkling_bg_yellow"};
    case ShopCategories::Point: return {"shop_title_bg_purple", "sparkling_bg_purple"};
    default: return {"shop_title_bg_blue", "sparkling_bg_blue"};
  }
}

std::string NameOf(ShopCategories category) {
  const std::string name(EnumName(category));
  // The enum's name gives both key and fallback: GemsPack is looked up as "gems_pack" and
  // otherwise reads "Gems Pack".
  return outside->translate(Utilities::PascalCaseToSnakeCase(name), Utilities::AddSpacesToSentence(name));
}

}  // namespace

void WShop::FillSection(SceneObject& made, Section& filled) {
  // Kept for KeepPlace, FollowStrip and StripPlace, which measure where the section lies.
  filled.object = &made;
  made.name = Utilities::AddSpacesToSentence(EnumName(filled.category));
  SceneObject* title = made.FindBelow("Title");
  title->Get<Image>()->sprite = Sprite::Find(LookOf(filled.category).title);
  title->GetBelow<Text>()->SetText(NameOf(filled.category));
  SceneObject* cards = made.FindBelow("Cards");
  AddCards(*cards, filled.rows);
  // Laid out at once, as the section takes its width from the cards in the next step.
  cards->Get<LayoutGroup>()->LayOutNow();
  made.Rect()->sizeDelta.x = cards->Rect()->Size().x;
}

// Small cards in pairs, then large ones, then those of offers.
void WShop::AddCards(SceneObject& cards, const std::vector<const ShopDataRow*>& rows) {
  SceneObject* holder = nullptr;
  for (const ShopDataRow* row : rows) {
    if (row->Type != ShopTypes::Small) continue;
    // A new holder is made for the first small card and whenever the last holder has two: five
    // cards make three holders, the last with one.
    const bool isFull = !holder || holder->Children().size() == 2;
    if (isFull) holder = Templates::Make("Shop/Holder", &cards);
    AddCard("Shop/SmallCard", holder, *row);
  }
  // Each pass keeps the order of the rows within its type. Rows of type None match no pass and get
  // no card.
  for (const ShopDataRow* row : rows)
    if (row->Type == ShopTypes::Normal) AddCard("Shop/Card", &cards, *row);
  for (const ShopDataRow* row : rows)
    if (row->Type == ShopTypes::Unique) AddCard("Windows/Decor/WShop/" + row->SpecialTemplate, &cards, *row);
}

void WShop::AddCard(std::string_view path, SceneObject* parent, const ShopDataRow& row) {
  // A missing template costs this one card and leaves a line in the log; the other cards are still
  // made.
  if (!Templates::Find(path)) return Log::Error("[WShop] There is no card " + std::string(path));
  auto* card = Templates::Make(path, parent)->Get<ShopCard>();
  card->object->name = row.Id;
  // Templates of their own keep their ground. Other cards take the colour of their section, except
  // that those paid in coins are yellow.
  if (auto* ground = card->object->Get<Image>(); ground && row.Type != ShopTypes::Unique)
    ground->sprite =
        Sprite::Find(row.Currency == ShopCurrency::money ? "sparkling_bg_yellow" : LookOf(row.Category).card);
  card->UpdateView(row);
  // The callback belongs to the shop and not to the card, since UpdateView may replace the card
  // while a purchase runs.
  card->ShopItemBuyClick = {this, &WShop::OnItemBought};
}

// --- The bar of buttons

void WShop::FillButton(SceneObject& made, Section& led) {
  led.button = &made;
  made.name = Utilities::AddSpacesToSentence(EnumName(led.category)) + " Button";
  made.GetBelow<Text>()->SetText(NameOf(led.category));
  // Captures the category and not the index, which can change when sections come or go.
  made.Get<Button>()->clicked.Add(this, [this, category = led.category] { JumpToCategory(category); });
}

void WShop::Highlight(int index) {
  // FollowStrip calls this ten times a second, so an unchanged index ends here.
  if (index == current) return;
  current = index;
  for (int i = 0; i < std::ssize(sections); ++i) {
    PriceButton::SetLook(*sections[i].button->Get<Button>(), i == current ? "YellowButton" : "CreamButton");
    sections[i].button->SetLocalScale(i == current ? 1.1f : 1);
  }
}

// The section in the middle of the screen is the one that the player looks at.
void WShop::FollowStrip() {
  // During a jump the target stays highlighted, not the sections passed on the way. Without
  // sections there is no button to highlight.
  if (!jump.Done() || sections.empty()) return;
  int seen = 0;
  const float width = strip->object->Rect()->Size().x;
  // The last section whose left edge has reached the middle wins. On a strip 1000 wide with edges
  // at 0, 450 and 1200 that is the second. With the content moved by -800 the edges lie at -800,
  // -350 and 400, and it is the third.
  for (int i = 0; i < std::ssize(sections); ++i)
    if (sections[i].object->Rect()->LocalBox().min.x + sections[i].object->LocalPosition().x +
            strip->content->Rect()->anchoredPosition.x <=
        width / 2)
      seen = i;
  const Vector2 place = strip->NormalizedPosition();
  // At either end the outermost section wins, as a narrow one there might not reach the middle.
  if (place.x <= 0) seen = 0;
  // If everything fits on the strip there is nothing to scroll, and its end says nothing about
  // what is looked at.
  if (place.x >= 1 && strip->content->Rect()->Size().x > width) seen = static_cast<int>(sections.size()) - 1;
  Highlight(seen);
}

// In the middle; a section that is wider than the screen begins at its beginning.
float WShop::StripPlace(int index) const {
  const float room = strip->content->Rect()->Size().x - strip->object->Rect()->Size().x;
  // The first section, or content that fits as a whole, stands at the beginning.
  if (index == 0 || room <= 0) return 0;
  const SceneObject& shown = *sections[index].object;
  const Box box = shown.Rect()->LocalBox();
  // Half of what the section leaves free on each side, or 0 when it is wider than the strip.
  const float margin = std::max(strip->object->Rect()->Size().x - box.Size().x, 0.f) / 2;
  // Negative, as the content moves left. With a strip of 1000 and content of 3000, a section 600
  // wide at 1500 has a margin of 200 and gives -1300. At 2400 it would give -2200 and is held at
  // -2000, the end of the content.
  return -std::clamp(shown.LocalPosition().x + box.min.x - margin, 0.f, room);
}

void WShop::JumpToCategory(ShopCategories category, bool usingScroll) {
  if (!isIn) {
    // Tries again every tenth of a second until the panels are in, with the same arguments.
    After(this, 0.1f, [=, this] { JumpToCategory(category, usingScroll); }).RealTime();
    return;
  }
  const auto place = std::ranges::find(sections, category, &Section::category);
  // A category that isn't listed now leaves the strip where it is.
  if (place == sections.end()) return;
  const int index = static_cast<int>(place - sections.begin());
  constexpr float speed = 8000;
  SceneObject* content = strip->content;
  // Ends a scroll that is still running, which would pull against the tween.
  strip->Stop();
  const float from = content->Rect()->anchoredPosition.x, to = StripPlace(index);
  // Set before the jump, since FollowStrip leaves the bar alone while it runs.
  Highlight(index);
  // The time grows with the way: 4000 units take half a second. Without scrolling the time is 0.
  jump = TweenAnchoredX(content, to, usingScroll ? std::abs(to - from) / speed : 0).Ease(Ease::InOutSine).RealTime();
}

// --- After a purchase

void WShop::CloseThen(Callback<> next) { Windows().CloseActiveWindow(true, std::move(next)); }

void WShop::OnItemBought(const ShopDataRow& row) {
  IAPManager* purchases = &Purchases();
  if (row.Id == "monthly_pass" || row.Has("daily")) {
    // A daily row redeemed for points was already sent to the daily rewards by ShopCard::Redeem,
    // so only those bought for real money are given here.
    if (row.Currency == ShopCurrency::real) purchases->GivePurchase(row);
    return CloseThen([] { Windows().ShowWindow("Decor/WBonus", WBonusData{.tabIdx = 1}); });
  }
  // The chest has an opening of its own, so nothing is given here and no success window is shown.
  if (row.Has("treasure_chest")) return CloseThen([] { IAPChest::Instance().ShowChestOpen(); });
  if (row.Currency != ShopCurrency::real) {
    purchases->GivePurchase(row);
    // Coins and points need no success window. The sections are filled anew because the row may
    // have reached its limit.
    return UpdateView();
  }
  // Cuts the last two characters, so that an id such as "dream_bundle_1" is logged as
  // "dream_bundle". An id that contains "_bundle_" is long enough for that.
  if (row.Has("_bundle_")) WrapperClass::LogEvent("purchase " + row.Id.substr(0, row.Id.size() - 2));
  if (row.Type == ShopTypes::Unique) WrapperClass::LogEvent("buy_" + row.Id);
  // The contents are given when this window closes. The callback is tied to the purchase manager,
  // not to the shop, and keeps a reference to the row, which must therefore outlive the window.
  Windows().ShowWindow(
      "Decor/WPurchaseSuccess",
      WPurchaseSuccessData{.shopData = &row,
                           .PurchaseComplete = {purchases, [purchases, &row] { purchases->GivePurchase(row); }},
                           .wShop = this});
}

// --- Its button at home tells when the next offer ends

namespace {

HomeButton::Label NameOrNextEnd() {
  const double left = ShopRules::NextEnd();
  // Without a running offer the button simply bears its name.
  if (left < 0) return outside->translate("shop", "Shop");
  return {CooldownManager::GetCooldownTextFromTimeLeft(left), HomeButton::Tone::Urgent};
}

// The label is passed as a function and not as a text, so it can be asked again as the time runs
// down.
const HomeButton shopButton({.name = "Shop",
                             .place = HomeButton::Right,
                             .order = 10,
                             .icon = "shop",
                             .label = &NameOrNextEnd,
                             .window = "Decor/WShop",
                             .pressedAs = "shop"});

}  // namespace
