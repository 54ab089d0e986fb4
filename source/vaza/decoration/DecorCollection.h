#pragma once

#include "engine/Component.h"

class DecorItemsController;
class ScrollView;

// All kinds of pieces in a row, to change their looks once the room is finished.
class DecorCollection final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFrame() override;

  // For the room that the player is in.
  void Init();
  // The room is finished, and each of its pieces has a picture.
  bool CanShow() const;
  // Gives way to a lamp from the ceiling, whose looks are compared, and is as long as there is room beside it.
  void LookPast(const DecorItemsController& piece);

 private:
  Ref<SceneObject> strip;
  Ref<SceneObject> itemTemplate;
  Ref<ScrollView> scrollRect;
  // There is more to this side.
  Ref<SceneObject> leftArrowRT;
  Ref<SceneObject> rightArrowRT;
  bool initialized = false;
};
