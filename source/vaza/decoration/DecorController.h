#pragma once

#include "engine/Component.h"
#include "engine/Vector2.h"

class DecorSceneController;

// The furnished room of the home screen. It stands in the world, below the interface.
class DecorController final : public Component {
 public:
  void InitDecors(DecorSceneController* /*sceneController*/) {}
  // Every piece in the look that the player chose.
  void UpdateView() {}
  // Outlines of what can be bought.
  void ShowAllGlowingDecorLines() {}
  void HideAllGlowingDecorLines() {}
  // Where a piece stands in the world.
  Vector2 GetSpritePosition(int /*category*/) const { return {}; }
};
