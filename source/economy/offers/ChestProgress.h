#pragma once

#include "engine/Component.h"

class Button;
class Text;

// How full the chest is: in its window and on its card in the shop.
class ChestProgress final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;

  Ref<SceneObject> progressFill;  // grows from below; as high as the template has it, it is full
  Ref<SceneObject> gems;          // the heap, at the height of a full chest
  Ref<Text> minText, maxText;     // half and whole
  Ref<SceneObject> minCheck, maxCheck;
  Ref<Text> infoText;
  Ref<Button> buyButton;  // off until it is half full
};
