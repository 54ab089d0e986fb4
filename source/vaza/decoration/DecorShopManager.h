#pragma once

#include "engine/Component.h"

class PanelController;

// Sells furniture: a bubble over each piece that can be bought, and a strip with the looks of the one
// that was tapped. None is sold yet.
class DecorShopManager final : public Component {
 public:
  void Describe(Fields& f) override;

  void Init() {}

  // --- Bubbles, alone or with the outlines in the room
  void ShowDecorIconBubble() {}
  void HideDecorIconBubble(bool /*shouldHide*/) {}
  void ShowDecorBubbleAndLine() {}
  void HideDecorBubbleAndLine(bool /*shouldHideBubble*/) {}
  bool isBubbleShow = false;
  // They are on their way out. No level starts meanwhile.
  bool isHidingBubble = false;

  // --- The strip of looks
  void OnDecorShopItemClick(int /*category*/) {}
  void HideDecorSelection(bool /*shouldTweenInAllPanel*/, bool /*shouldShowDecorBubbleAndLine*/) {}
  Ref<SceneObject> decorShopPanel;

  // They slide in with the strip.
  Ref<PanelController> backPanel;
  Ref<PanelController> coinPanel;
  Ref<PanelController> couponPanel;
};
