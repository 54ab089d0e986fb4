#pragma once

#include <string>

#include "engine/Component.h"
#include "engine/OrderedMap.h"
#include "engine/Vector2.h"

class DecorItemsController;
class DecorSceneController;
class DecorShopManager;

// The furnished room of the home screen. It stands in the world, below the interface.
class DecorController final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;

  // Furnishes the room that the player is in.
  void InitDecors(DecorSceneController* newSceneController);
  // Every piece in the look that the player chose.
  void UpdateView();
  // As it was before anything was bought.
  void ChangeDecorsToDefault();
  // A copy that can change by itself.
  DecorController* Clone();

  // --- One piece
  // Tries a look on.
  void ChangeDecor(int category, int variant, bool withAnim);
  void HideDecor(int category);
  void AnimateBoughtDecor(int category);
  // Where it stands in the world.
  Vector2 GetSpritePosition(int category) const;
  // Offers its looks.
  void OnDecorItemTouch(int category);

  // --- Outlines of what can be bought
  void ShowAllGlowingDecorLines();
  void HideAllGlowingDecorLines();

  // --- The fire of a room that has a fireplace, lit once that is bought, or by the story
  void LightUpChristmasFireplace(bool checkRequirement);
  // Until the room's next UpdateView.
  void PutOutFire();

  OrderedMap<int, Ref<DecorItemsController>> categoryIdxSpriteRenderersMap;
  Ref<DecorSceneController> sceneController;
  Ref<DecorShopManager> decorShopManager;
  Ref<SceneObject> fireAnim;

 private:
  void OnDialogueActionTriggered(std::string action);
  void UpdateFireplaceLight();
};
