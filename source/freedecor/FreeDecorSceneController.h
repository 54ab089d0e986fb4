#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Box.h"
#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/DateTime.h"
#include "freedecor/FreeDecorDataRow.h"

class Button;
class ContestRoom;
class DecorSceneController;
class FreeDecorItemsController;
class PanelController;
class Slider;
class Text;
struct RegularData;

enum class ShopTab { Catalog, Inventory };

// What the furniture shop shows when it's opened again in the same visit.
struct FilterSaveData {
  ShopTab shopTab = ShopTab::Catalog;
  std::string category;
  std::vector<std::string> filter;
};

// The editor of rooms without a plan: the player's own one (0) and those of contests. Pieces are chosen by a touch;
// then a row of tools takes the place of the home's panels until the player keeps the changes or throws them away.
// In other rooms it has nothing to show, but its buttons work.
class FreeDecorSceneController final : public Component {
 public:
  static constexpr int MAX_FREE_DECOR_ITEM = 30;

  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnFrame() override;
  // Acts as if that button had been pressed.
  void OnButtonClick(std::string_view name);

  // --- The room
  // Instead of a client's.
  void ShowRoom();
  int roomIdx = 0;
  // Shows a piece that the player owns; one that stands there already stays the only one. It's kept there once the
  // room is saved.
  FreeDecorItemsController* PlaceDecor(const std::string& uniqueId);
  FreeDecorItemsController* FindItem(const std::string& uniqueId) const;
  void RemoveItem(FreeDecorItemsController& item);
  void SaveDecor();
  std::vector<Ref<FreeDecorItemsController>> decorItemList;

  // --- The chosen piece
  bool CanEdit() const;
  bool blockEditFreeDecor = false;
  FreeDecorItemsController* DecorItemSelected() const { return selected; }
  void SelectDecorItem(FreeDecorItemsController* item);
  void DeselectItem() { SelectDecorItem(nullptr); }
  // Back to the inventory. This and a sale end the edit as the tick does, and keep what else was moved.
  void StashItem(FreeDecorItemsController& item);
  // Sells a piece that the player owns, after a question.
  void SellItemDecor(const std::string& uniqueId, Callback<> onSold = {});
  // To the given place in the order from back to front.
  void BringTo(FreeDecorItemsController& item, int place);

  // --- Where pieces may be: "floor"
  const Box* FindArea(const std::string& name) const;
  void ShowArea(const FreeDecorItemsController& item, bool shown) const;
  // The buttons in the lower corners and the row of tools between them, in world units. A piece under one of them
  // could not be taken again.
  std::vector<Box> CornerButtons() const;
  Box ToolRow() const;

  // --- Others see it
  // The player's own room can be shown anew only after a while. 0 is now; contests have no such pause.
  double SecondsUntilSubmit() const;
  // Enough stands in it for others. Nobody knows how much that is without the cloud.
  bool IsFurnished() const;
  void SubmitVisitFreeDecor();

  // --- What the shop keeps here
  FilterSaveData filterSaveData;
  // Offers a piece at a lower price now and then, when the player comes from the shop.
  void TryShowFreeDecorPromoWindow();
  bool canShowFreeDecorPromo = false;

  // --- Objects of the scene
  Ref<SceneObject> room, itemContainer, collidersContainer;
  Ref<PanelController> freeDecorPanel, freeDecorTopPanel;
  Ref<Text> totalDecor;
  Ref<SceneObject> sliderPlace, sliderTail;
  Ref<Slider> slider;
  Ref<Text> minText, plusText;
  Ref<SceneObject> scaleButton, bringToButton;
  Ref<SceneObject> backButton, confirmButton, toolRow;
  Ref<ContestRoom> contest;

 private:
  void GiveSomeFreeDecorToPlayer();
  void Sell(const std::string& uniqueId, const std::vector<RegularData>& price);
  std::vector<FreeDecorItemsController*> ItemsByLayer() const;

  // --- Panels and tools
  void ShowTools(bool shown);
  void OnBackClick();
  void Discard();
  enum class SliderState { None, Scale, Bring_To };
  void Toggle(SliderState state);
  void UpdateSlider();
  void OnValueChange(float value);
  void Step(int direction);
  SliderState sliderState = SliderState::None;
  bool isUpdatingSlider = false;

  Routine<> ShowPromo();

  Routine<> Submit();
  Routine<> SubmitAgain();
  void OnSubmitFailed();
  void OnVisitSubmitted();
  void OnDesignSubmitted(DateTime begin);
  static void TellWhoDesigned();

  Ref<DecorSceneController> decorSceneController;
  Ref<FreeDecorItemsController> selected;
  std::map<std::string, Box> collidersDictionary;
};
