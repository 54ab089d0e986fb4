#pragma once

#include <vector>

#include "economy/shop/ShopDataRow.h"
#include "engine/Callback.h"
#include "engine/Tween.h"
#include "shell/windows/WindowBase.h"

class GlobalPanelController;
class PanelController;
class ScrollView;
class ShopCard;

// The shop: all that can be bought now, in sections side by side. A bar of buttons leads to them and
// follows the player's finger. At home it first clears the screen.
class WShop final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnFirstFrame() override;
  void OnDestroy() override;
  void OnButtonClick(std::string_view name) override;

  // Opens the shop at a section.
  static void OpenAt(ShopCategories category);
  // Lists anew what there is.
  void UpdateView();
  // Scrolls there as soon as the shop has come in.
  void JumpToCategory(ShopCategories category, bool usingScroll = true);
  // After the shop has gone.
  Callback<> closeAction;

  Ref<PanelController> topPanel, bottomPanel;
  Ref<GlobalPanelController> gemsPanel, coinsPanel, pointsPanel;
  Ref<ScrollView> strip;
  Ref<SceneObject> section;         // rows: copied for each section,
  Ref<SceneObject> categoryButton;  // and for each button of the bar

 private:
  struct Section {
    ShopCategories category;
    std::vector<const ShopDataRow*> rows;
    Ref<SceneObject> object = {};
    Ref<SceneObject> button = {};
  };

  void KeepPlace(const std::vector<Section>& before);
  void FillSection(SceneObject& made, Section& filled);
  void AddCards(SceneObject& cards, const std::vector<const ShopDataRow*>& rows);
  void AddCard(std::string_view path, SceneObject* parent, const ShopDataRow& row);
  void FillButton(SceneObject& made, Section& led);
  void OnItemBought(const ShopDataRow& row);
  void CloseThen(Callback<> next);

  // --- Where the player looks
  void FitStrip();
  void FollowStrip();
  void Highlight(int index);
  float StripPlace(int index) const;

  std::vector<Section> sections;
  int current = 0;
  Tween jump;
  bool isIn = false;
};
