/*
 * Lists furniture in two tabs, pieces for sale and pieces owned, which share one scrolling list.
 * OnCreate collects what is for sale, and each change of tab or filter leads through
 * FilterDecorItem to ListAnew, which clears both kinds of rows and fills one. The chosen tab,
 * category and filter live in the room editor's filterSaveData, not here, so they outlast the
 * window. Arrange must run before the rows are filled, because its number of columns decides the
 * order in which ByColumns hands out the items.
 */
#include "freedecor/WFreeDecorShop.h"

#include <algorithm>
#include <cmath>

#include "economy/currencies/CoinsManager.h"
#include "economy/currencies/GemsManager.h"
#include "economy/currencies/GlobalPanelController.h"
#include "economy/currencies/PriceButton.h"
#include "engine/Button.h"
#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/LayoutGroup.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/ScrollView.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "foundation/Requirements.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/FreeDecorItemsController.h"
#include "freedecor/FreeDecorPrices.h"
#include "freedecor/contest/WDesignContestOffer.h"
#include "shell/PanelController.h"
#include "vaza/home/DecorSceneController.h"

template struct Registered<WFreeDecorShop>;

void WFreeDecorShop::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("gemsPanel", gemsPanel)("coinsPanel", coinsPanel)("topPanel", topPanel)("footer", footer);
  f("catalogTab", catalogTab)("inventoryTab", inventoryTab)("list", list)("catalogItem", catalogItem);
  f("inventoryItem", inventoryItem)("filterInfoText", filterInfoText)("availableSlotText", availableSlotText);
  f("expandButton", expandButton)("searchButton", searchButton)("filterPlusIcon", filterPlusIcon)("chip", chip);
  f("filterSearchCategoryText", filterSearchCategoryText)("categories", categories)("categoryButton", categoryButton);
  f("leftArrow", leftArrow)("rightArrow", rightArrow)("filter", filter)("attributeButton", attributeButton);
  f("values", values)("valueButton", valueButton);
}

namespace {

constexpr const char* all = "all";

// Ids are made of category and variant: 3 and 12 give "3-12". Null if the catalogue has no such
// piece; ListInventory leaves those out, and ShowOwned relies on that.
const FreeDecorDataRow* RowOf(const FreeDecorSaveData& piece) {
  return FreeDecorData::Instance()->Find(std::to_string(piece.categoryIdx) + "-" + std::to_string(piece.variantIdx));
}

// The list goes on to the right: what belongs together stands one below the other.
template <class Item>
std::vector<Item> ByColumns(const std::vector<Item>& items, int columns) {
  // Rows are filled from left to right, so the items are reordered to read downwards. Five items
  // in 2 columns become 0 3 1 4 2, which shows as 0 3 / 1 4 / 2. The columns must be at least 1,
  // as Arrange sees to.
  std::vector<Item> ordered(items.size());
  std::size_t next = 0;
  for (int column = 0; column < columns; ++column)
    for (std::size_t place = column; place < items.size(); place += columns) ordered[place] = items[next++];
  return ordered;
}

// A tap does this, and nothing that it did for the row's last content.
template <class Code>
void OnTap(const SceneObject& button, WFreeDecorShop* shop, Code code) {
  Event<>& clicked = button.Get<Button>()->clicked;
  clicked.Remove(shop);
  clicked.Add(shop, std::move(code));
}

}  // namespace

// Needs the home scene to exist. OnWindowClosed can't count on that and looks for the scene
// itself.
FreeDecorSceneController& WFreeDecorShop::Editor() const {
  return *DecorSceneController::Find()->freeDecorSceneController;
}

// --- Opening and closing

void WFreeDecorShop::OnCreate() {
  Gems().SetPanel(gemsPanel, true, true);
  Coins().SetPanel(coinsPanel, true, true);
  FreeDecorData& catalogue = *FreeDecorData::Instance();
  catalogue.CollectAttributeFromDecorData();
  // Requirements are checked once per opening; a piece that is unlocked while the shop is open
  // isn't added to this list.
  for (const auto& [id, row] : catalogue.verifiedData)
    if (row.IsForSale() && Utilities::CheckRequirements(1, row.Requirements)) forSale.push_back(row);
  std::ranges::sort(forSale, {},
                    [](const FreeDecorDataRow& row) { return std::pair(row.CategoryIdx, row.VariantIdx); });
}

// Without a filter it opens on what can be bought.
void WFreeDecorShop::OnFirstFrame() {
  topPanel->TweenIn();
  footer->TweenIn();
  // An empty category means that none was chosen yet. Passes would compare it with the row's
  // category and let hardly a thing through, so it becomes "all" before the first listing.
  if (Choice().category.empty()) Choice().category = all;
  SelectTab(Choice().filter.empty() ? ShopTab::Catalog : Choice().shopTab);
}

void WFreeDecorShop::OnButtonClick(std::string_view name) {
  // With the filter open, close shuts just the filter: the new name runs past the other cases to
  // the SetActive below.
  if (name == "close" && filter->IsActive()) name = "close_filter";
  if (name == "close") {
    // No more taps are taken while the panels slide out; the window closes when the top panel is
    // done.
    object->GetOrAdd<CanvasGroup>()->interactable = false;
    footer->TweenOut();
    return topPanel->TweenOut({this, [this] { CloseWindow(); }});
  }
  if (name == "catalog" || name == "inventory")
    return SelectTab(name == "catalog" ? ShopTab::Catalog : ShopTab::Inventory);
  if (name == "left" || name == "right") return categories->SetNormalizedPosition({name == "left" ? 0.f : 1.f, 0});
  if (name == "add_slot") return ExpandSlot();
  // With a filter set this button clears it. Without one it goes on and opens the filter, like
  // other names that reach the end.
  if (name == "search" && !Choice().filter.empty()) {
    Choice().filter.clear();
    return FilterDecorItem();
  }
  filter->SetActive(name != "close_filter");
  if (filter->IsActive()) ShowFilter();
}

void WFreeDecorShop::OnWindowClosed() {
  DecorSceneController* home = DecorSceneController::Find();
  // The home scene may be gone by the time the window has closed.
  if (!home) return;
  FreeDecorSceneController& editor = *home->freeDecorSceneController;
  if (!editor.DecorItemSelected()) WDesignContestOffer::Offer();
  editor.canShowFreeDecorPromo = true;
  editor.TryShowFreeDecorPromoWindow();
}

// --- What is listed

// Two lines of cards, or more where the screen is high. A few stand in the middle, as large as there is room.
int WFreeDecorShop::Arrange(std::size_t count) const {
  auto& group = *list->content->Get<LayoutGroup>();
  // A step is one card with the gap after it, so n cards take n steps less one gap.
  const Vector2 room = list->object->Rect()->Size(), step = group.cellSize + group.spacing;
  const float margins = group.paddingMin.x + group.paddingMax.x;
  // A room 600 high with steps of 220 gives 2.73, so 3 lines.
  const auto usual = static_cast<int>(std::max(2.f, std::round(room.y / step.y)));
  // Rounds up, so that a last column may be partly filled: 7 cards in 3 lines need 3 columns. No
  // cards still give 1, which keeps the callers' layout valid.
  const auto columnsOf = [count](int lines) { return std::max(1, (static_cast<int>(count) + lines - 1) / lines); };
  // The scale at which so many lines fill the height. With cards of 200 and gaps of 20, 3 lines
  // take 640, so a room of 600 gives 0.94.
  const auto scaleOf = [&](int lines) { return room.y / (static_cast<float>(lines) * step.y - group.spacing.y); };

  constexpr float largest = 1.5f;
  // Starts from the usual lines, filling the height and scrolling sideways. The loop replaces this
  // only with a layout that shows the cards whole, without scrolling, and no smaller.
  group.columns = columnsOf(usual);
  float scale = scaleOf(usual);
  bool fits = false;
  for (int lines = 1; lines <= usual; ++lines) {
    const float width = static_cast<float>(columnsOf(lines)) * step.x - group.spacing.x + margins;
    const float possible = std::min({largest, scaleOf(lines), room.x / width});
    // On equal scales the first that fits wins, which is the one with fewer lines. In a room of
    // 1000 by 600 without margins, a single card of 200 is limited to 1.5 in one line; 2 lines
    // would give 1.43 and are passed over. Forty such cards need 14 columns even in 3 lines, for
    // which the width allows only 0.33, so the list stays at 0.94 and scrolls.
    if (possible < scale || (fits && possible == scale)) continue;
    scale = possible;
    group.columns = columnsOf(lines);
    fits = true;
  }
  group.fitWidth = !fits;
  group.align.x = fits ? 0.5f : 0;
  group.object->SetLocalScale(scale);
  // The size is divided by the scale that was just set, so the content covers the same area on
  // screen: 600 at a scale of 1.5 becomes 400.
  group.object->Rect()->SetSize(room / scale);
  return group.columns;
}

void WFreeDecorShop::SelectTab(ShopTab tab) {
  Choice().shopTab = tab;
  PriceButton::SetLook(*catalogTab->Get<Button>(), tab == ShopTab::Catalog ? "BlueButton" : "CreamButton");
  PriceButton::SetLook(*inventoryTab->Get<Button>(), tab == ShopTab::Inventory ? "BlueButton" : "CreamButton");
  FilterDecorItem();
}

void WFreeDecorShop::FilterDecorItem() {
  ListAnew();
  // Stopped first, so that a scroll still under way doesn't carry the new list off its beginning.
  list->Stop();
  list->SetNormalizedPosition({0, 0});
}

void WFreeDecorShop::ListAnew() {
  // Both kinds are cleared, whichever tab is open, since the other tab's cards would otherwise
  // stay in the shared list.
  for (const Ref<SceneObject>& row : {catalogItem, inventoryItem}) {
    ClearRows(*row);
    row->SetActive(false);
  }
  Choice().shopTab == ShopTab::Catalog ? ListCatalogue() : ListInventory();
  ShowCapacity();
  ShowCategories();
  ShowChips();
}

bool WFreeDecorShop::Passes(const FreeDecorDataRow& row) const {
  // The category must match unless it is "all". Then each chosen value must be found under some
  // attribute: with "red" and "wood" chosen, a red wooden chair passes and a red metal one
  // doesn't. An empty filter lets the whole category through.
  if (Choice().category != all && Choice().category != row.Category) return false;
  return std::ranges::all_of(Choice().filter, [&](const std::string& value) {
    return std::ranges::any_of(row.attributeDictionary, [&](const auto& attribute) {
      return std::ranges::find(attribute.second, value) != attribute.second.end();
    });
  });
}

void WFreeDecorShop::ListCatalogue() {
  std::vector<FreeDecorDataRow> shown;
  std::ranges::copy_if(forSale, std::back_inserter(shown), [this](const auto& row) { return Passes(row); });
  FillRows(*catalogItem, ByColumns(shown, Arrange(shown.size())),
           [this](SceneObject& card, const auto& row) { ShowForSale(card, row); });
  filterInfoText->SetActive(shown.empty());
}

void WFreeDecorShop::ShowForSale(SceneObject& card, const FreeDecorDataRow& row) {
  const FreeDecorPrices::Price price = FreeDecorPrices::PriceOf(row);
  card.name = row.Id();
  card.Find("Picture")->Get<Image>()->sprite = FreeDecorData::Instance()->Picture(row.Id() + "_preview");
  card.Find("Name")->Get<Text>()->SetText(row.ShownName());
  auto* button = card.Find("Buy")->Get<Button>();
  button->object->GetBelow<Text>()->SetText(price.Text());
  PriceButton::SetLook(*button, price.amount <= 0 ? "YellowButton" : price.CanPay() ? "GreenButton" : "RedButton");
  button->answers = price.CanPay();
  // The row is captured by value, because the list it comes from is gone once the cards are
  // filled.
  OnTap(*button->object, this, [this, row] { AskToBuy(row); });
}

// All pieces that pass, each by itself. The whole inventory also shows how much room is left.
void WFreeDecorShop::ListInventory() {
  // What one card shows. The face is also the name of the child to switch on, and the piece is
  // null for slots without furniture. The pointers lead into the save data and are used only while
  // the rows are being filled.
  struct Slot {
    const char* face = nullptr;  // "Piece", "Empty" or "Expand"
    const FreeDecorSaveData* piece = nullptr;
  };
  std::vector<Slot> slots;
  for (const FreeDecorSaveData& piece : SaveManager::privateData().freeDecorSaveDatas)
    if (const FreeDecorDataRow* row = RowOf(piece); row && Passes(*row)) slots.push_back({"Piece", &piece});
  if (Choice().category == all && Choice().filter.empty()) {
    const auto capacity = static_cast<std::size_t>(FreeDecorPrices::Capacity());
    // Fills up with empty slots but never cuts off pieces: 3 pieces with a capacity of 5 get 2
    // empty slots, while 7 pieces stay 7.
    slots.resize(std::max(slots.size(), capacity), {"Empty"});
    if (FreeDecorPrices::NextStep()) slots.push_back({"Expand"});
  }
  filterInfoText->SetActive(slots.empty());
  FillRows(*inventoryItem, ByColumns(slots, Arrange(slots.size())), [this](SceneObject& card, const Slot& slot) {
    for (SceneObject* face : card.Children()) face->SetActive(face->name == slot.face);
    card.name = slot.face;
    if (slot.piece) return ShowOwned(card, *slot.piece);
    if (const FreeDecorPrices::Step* step = FreeDecorPrices::NextStep())
      card.FindBelow("Price")->Get<Text>()->SetText(Utilities::GetIcon("gem") + " " + std::to_string(step->gems));
  });
}

void WFreeDecorShop::ShowOwned(SceneObject& card, const FreeDecorSaveData& piece) {
  const FreeDecorSceneController& editor = Editor();
  // A piece can be placed without being in the room that is open now. It then still offers Place,
  // but can't be sold; a piece in this room offers neither.
  const bool isHere = editor.FindItem(piece.uniqueId) != nullptr, isPlaced = piece.hasPlaced || isHere;
  card.name = piece.uniqueId;
  SceneObject* face = card.Find("Piece");
  face->Find("Plate")->Get<Image>()->color = isPlaced ? Color::Parse("#FAFFE6", {}) : Color();
  face->Find("Picture")->Get<Image>()->sprite = FreeDecorData::Instance()->Picture(RowOf(piece)->Id() + "_preview");
  face->Find("Name")->Get<Text>()->SetText(RowOf(piece)->ShownName());
  SceneObject &buttons = *face->Find("Buttons"), &place = *buttons.Find("Place"), &sell = *buttons.Find("Sell");
  buttons.Find("Status")->SetActive(isPlaced);
  place.SetActive(!isHere);
  sell.SetActive(!isPlaced);
  // Both taps keep copies, of the piece or its id, so they don't depend on where the save data
  // holds it later. A sale ends in ListAnew, which leaves the list where it stands.
  OnTap(place, this, [this, piece] { AskToPlace(piece); });
  OnTap(sell, this, [this, id = piece.uniqueId] { Editor().SellItemDecor(id, {this, &WFreeDecorShop::ListAnew}); });
}

void WFreeDecorShop::ShowCapacity() {
  // Counts the saved pieces regardless of category and filter. There can be more than the
  // capacity, such as 12/10, which is then written in another colour.
  const int owned = static_cast<int>(SaveManager::privateData().freeDecorSaveDatas.size()),
            capacity = FreeDecorPrices::Capacity();
  availableSlotText->SetText(outside->translate("capacity", "Capacity") + "\n" + std::to_string(owned) + "/" +
                             std::to_string(capacity));
  availableSlotText->color = Color::Parse(owned > capacity ? "#B8284A" : "#4A2A5C", {});
  expandButton->SetActive(FreeDecorPrices::NextStep() != nullptr);
}
