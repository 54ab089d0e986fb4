// What chooses among the furniture of the shop: the bar of categories and the filter.

#include <algorithm>

#include "economy/currencies/PriceButton.h"
#include "engine/Button.h"
#include "engine/LayoutGroup.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/ScrollView.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/WFreeDecorShop.h"

namespace {

std::string NameOf(const std::string& category) {
  return outside->translate(category, Utilities::ToTitleCaseWithSpaces(category));
}

std::string NameOfValue(const std::string& value) {
  // The key for the text joins the attribute and its value, so "red" under "color" is looked up as
  // "color_red". Without a translation the value itself is shown.
  const std::string attribute = FreeDecorData::Instance()->GetSubAttributeKeyByValue(value);
  return outside->translate(attribute + "_" + value, Utilities::ToSentenceCase(value));
}

// Shows a list of buttons, of which some are lit.
template <class Name, class IsLit, class Tap>
void FillButtons(SceneObject& row, const std::vector<std::string>& keys, Name name, IsLit isLit, Tap tap,
                 WFreeDecorShop* shop) {
  // What isLit returns is the name of a look, not a yes or no. It is asked while the rows are
  // filled, but tap is copied into each button together with its key, because it runs long after
  // this function has returned.
  FillRows(row, keys, [&](SceneObject& made, const std::string& key) {
    // ShowCategories later finds the chosen button by this name.
    made.name = key;
    made.GetBelow<Text>(true)->SetText(name(key));
    PriceButton::SetLook(*made.Get<Button>(), isLit(key));
    made.Get<Button>()->clicked.Add(shop, [tap, key] { tap(key); });
  });
}

}  // namespace

// --- Categories

// Those that have something to show, by name.
std::vector<std::string> WFreeDecorShop::Categories() const {
  std::vector<std::string> found;
  const auto add = [&](const FreeDecorDataRow& row) {
    if (std::ranges::find(found, row.Category) == found.end()) found.push_back(row.Category);
  };
  // The catalogue tab counts what is for sale, the other one what the player owns, so a category
  // can be present in one and missing in the other.
  if (Choice().shopTab == ShopTab::Catalog) {
    for (const FreeDecorDataRow& row : forSale) add(row);
  } else {
    // The part of an id before the first "_" names the row in the catalogue: "3-12_7" belongs to
    // row "3-12". Pieces whose row isn't found add no category.
    for (const FreeDecorSaveData& piece : SaveManager::privateData().freeDecorSaveDatas)
      if (const FreeDecorDataRow* row = FreeDecorData::Instance()->Find(Utilities::Split(piece.uniqueId, "_")[0]))
        add(*row);
  }
  // Sorted by the name that is shown, so the order depends on the language. "all" is put in front
  // only afterwards and so stays first whatever it is called.
  std::ranges::sort(found, {}, &NameOf);
  found.insert(found.begin(), "all");
  return found;
}

void WFreeDecorShop::ShowCategories() {
  const std::string chosen = Choice().category;
  const auto look = [&](const std::string& key) { return key == chosen ? "YellowButton" : "CreamButton"; };
  FillButtons(
      *categoryButton, Categories(), &NameOf, look, [this](const std::string& key) { SelectCategory(key); }, this);
  // The width is measured in the next line, so the new buttons must be laid out before that and
  // not at some later time.
  categories->content->Get<LayoutGroup>()->LayOutNow();
  const bool fits = categories->content->Rect()->Size().x <= categories->object->Rect()->Size().x;
  // The chosen category may have no button in this tab, and then the bar isn't scrolled to one.
  if (const SceneObject* lit = categories->content->Find(chosen)) categories->Reveal(*lit);
  leftArrow->SetActive(!fits);
  rightArrow->SetActive(!fits);
  filterSearchCategoryText->SetText(NameOf(chosen));
}

void WFreeDecorShop::SelectCategory(const std::string& category) {
  Choice().category = category;
  FilterDecorItem();
}

// --- The filter

FilterSaveData WFreeDecorShop::ChoiceFor(const std::string& category, const std::vector<std::string>& attributes) {
  // An empty category and "any" both mean "all", and the same two words are dropped from the
  // attributes. "any" with "red", "any" and "" becomes the category "all" with the filter "red".
  // The choice is only returned, not yet put to use.
  FilterSaveData choice{.category = category.empty() || category == "any" ? "all" : category};
  for (const std::string& value : attributes)
    if (!value.empty() && value != "any") choice.filter.push_back(value);
  return choice;
}

// A chosen value goes when it is tapped.
void WFreeDecorShop::ShowChips() {
  const std::vector<std::string> chosen = Choice().filter;
  FillRows(*chip, chosen, [this](SceneObject& made, const std::string& value) {
    made.name = value;
    made.GetBelow<Text>(true)->SetText(NameOfValue(value));
    // The button keeps its own copy of the value, since ToggleValue takes that very value out of
    // the list.
    made.Get<Button>()->clicked.Add(this, [this, value] { ToggleValue(value); });
  });
  // Chips may just have been added, so the plus is moved behind them again.
  filterPlusIcon->PutLast();
  filterPlusIcon->SetActive(!chosen.empty());
  searchButton->FindBelow("Magnifier")->SetActive(chosen.empty());
  searchButton->FindBelow("Cross")->SetActive(!chosen.empty());
}

void WFreeDecorShop::ShowFilter() {
  const FreeDecorData& catalogue = *FreeDecorData::Instance();
  std::vector<std::string> attributes;
  for (const auto& [name, its] : catalogue.attributeData) attributes.push_back(name);
  // Only the first showing picks an attribute; later calls keep the one that was opened last.
  if (openAttribute.empty() && !attributes.empty()) openAttribute = attributes[0];
  // A tap calls ShowFilter again, which lights the new attribute and fills in its values.
  FillButtons(
      *attributeButton, attributes, &NameOf,
      [this](const std::string& key) { return key == openAttribute ? "BlueButton" : "CreamButton"; },
      [this](const std::string& key) {
        openAttribute = key;
        ShowFilter();
      },
      this);
  const auto shown = catalogue.attributeData.find(openAttribute);
  // This also ends the work when the catalogue has no attributes at all.
  if (shown == catalogue.attributeData.end()) return;
  const std::vector<std::string> chosen = Choice().filter;
  // The look may refer to the local list, as it is asked only during this call. The tap outlives
  // the call and therefore holds nothing but the window.
  FillButtons(
      *valueButton, shown->second, &NameOfValue,
      [&](const std::string& key) {
        return std::ranges::find(chosen, key) != chosen.end() ? "BlueButton" : "CreamButton";
      },
      [this](const std::string& key) {
        ToggleValue(key);
        ShowFilter();
      },
      this);
}

void WFreeDecorShop::ToggleValue(const std::string& value) {
  // A reference, so that the stored choice itself is changed before FilterDecorItem runs.
  std::vector<std::string>& chosen = Choice().filter;
  // Nothing erased means that the value wasn't chosen yet, so it is added. From "red", a tap on
  // "blue" gives "red" and "blue", and a tap on "red" then leaves "blue".
  if (std::erase(chosen, value) == 0) chosen.push_back(value);
  FilterDecorItem();
}
