#pragma once

#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "engine/OrderedMap.h"
#include "engine/Tween.h"

class Button;
class DecorSelectionItemController;
class DecorShopItemController;
class GlobalPanelBase;
class PanelController;

// Sells furniture: a bubble over each piece that can be bought, and a strip with the looks of the one
// that was tapped. The room tries each look on; the tick buys it, or takes out one that was bought.
class DecorShopManager final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;
  void OnDisable() override;

  // For the room that the player is in.
  void Init();

  // --- Bubbles, alone or with the outlines in the room
  void ShowDecorIconBubble();
  void HideDecorIconBubble(bool shouldHide);
  void ShowDecorBubbleAndLine();
  void HideDecorBubbleAndLine(bool shouldHideBubble);
  bool isBubbleShow = false;
  // They are on their way out. No level starts meanwhile.
  bool isHidingBubble = false;

  // --- The strip of looks
  void OnDecorShopItemClick(int category);
  void SelectDecor(int category, int variant);
  void HideDecorSelection(bool shouldTweenInAllPanel, bool shouldShowDecorBubbleAndLine);
  void OnButtonClick(std::string_view name);
  Ref<SceneObject> decorShopPanel;

  // They slide in with the strip.
  Ref<PanelController> backPanel;
  Ref<PanelController> coinPanel;
  Ref<PanelController> couponPanel;

 private:
  Routine<> ShowBubbles();
  Routine<> HideBubbles();
  DecorShopItemController& BubbleOf(int category);

  void ShowDecorShopSelection(int category, int variant);
  void SlideIn();
  void ShowLooks(int category);
  void SetUpConfirm(bool isAcceptable);
  void CloseStrip();
  // The room shows again what the player has.
  void TakeBack(int category);

  void Confirm();
  void Buy(int price);
  void NoteFirstPurchase(int category);
  void ReportPurchase(int price);
  Routine<> OnCompleteBuyDecor();
  void ShowThatCoinsLack();

  // --- Coins, or coupons in a room of the season
  GlobalPanelBase& Currency() const;
  PanelController& CurrencyPanel() const;
  void PutAwayCounter();

  Ref<SceneObject> decorShopItemTemplate;
  Ref<SceneObject> decorSelectItemTemplate;
  Ref<Button> confirmButton;
  OrderedMap<int, Ref<DecorShopItemController>> categoryDecorBubbleItemDict;
  std::vector<Ref<DecorSelectionItemController>> decorSelectItemList;
  RunningRoutine showDecorRoutine;
  Tween pulse;
  bool isInitialized = false;
  int selectedCategory = -1;
  int selectedVariant = -1;
};
