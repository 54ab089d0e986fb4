#pragma once

#include <string>
#include <vector>

#include "freedecor/FreeDecorDataRow.h"
#include "freedecor/FreeDecorSceneController.h"
#include "shell/windows/WindowBase.h"

class GlobalPanelController;
class ScrollView;
struct FreeDecorSaveData;

// Furniture for the player's own room: what can be bought, and what the player has. A bar of categories and a filter
// by colour, material and so on choose from both.
class WFreeDecorShop final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;
  void OnWindowClosed() override;

  // Shows what a contest wishes for: "any" is anything.
  static FilterSaveData ChoiceFor(const std::string& category, const std::vector<std::string>& attributes);
  // Lists what there is, from the beginning.
  void FilterDecorItem();
  // The same where the list stands, as after a sale.
  void ListAnew();

  // --- Widgets
  Ref<GlobalPanelController> gemsPanel, coinsPanel;
  Ref<PanelController> topPanel, footer;
  Ref<SceneObject> catalogTab, inventoryTab;
  Ref<ScrollView> list;
  Ref<SceneObject> catalogItem, inventoryItem;  // rows
  Ref<SceneObject> filterInfoText;
  Ref<Text> availableSlotText;
  Ref<SceneObject> expandButton;
  Ref<SceneObject> searchButton, filterPlusIcon, chip;
  Ref<Text> filterSearchCategoryText;
  Ref<ScrollView> categories;
  Ref<SceneObject> categoryButton, leftArrow, rightArrow;
  Ref<SceneObject> filter, attributeButton, values, valueButton;

 private:
  FreeDecorSceneController& Editor() const;
  FilterSaveData& Choice() const { return Editor().filterSaveData; }

  // --- What is listed
  int Arrange(std::size_t count) const;  // returns how many stand side by side
  bool Passes(const FreeDecorDataRow& row) const;
  void ListCatalogue();
  void ListInventory();
  void ShowForSale(SceneObject& card, const FreeDecorDataRow& row);
  void ShowOwned(SceneObject& card, const FreeDecorSaveData& piece);
  void ShowCapacity();
  void SelectTab(ShopTab tab);

  // --- What chooses
  std::vector<std::string> Categories() const;
  void ShowCategories();
  void SelectCategory(const std::string& category);
  void ShowChips();
  void ShowFilter();
  void ToggleValue(const std::string& value);
  std::string openAttribute;

  // --- Buying and placing
  void AskToBuy(const FreeDecorDataRow& row);
  void Buy(const FreeDecorDataRow& row);
  void AskToPlace(const FreeDecorSaveData& piece);
  void Place(const std::string& uniqueId);
  void PutInRoom(const std::string& uniqueId);
  void TellFull();
  void ExpandSlot();

  std::vector<FreeDecorDataRow> forSale;  // at this opening
};
