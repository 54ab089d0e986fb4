#pragma once

#include <string>

#include "engine/Component.h"

// A fire that was placed by hand in one room: below a child "decor_" with the room's index. It burns once the
// fireplace is bought, or when the story lights it.
class DecorEffectController final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnFirstFrame() override;

  void LightUpFireplace(bool checkRequirement);

  Ref<SceneObject> fireplaceLight;

 private:
  void OnDialogueActionTriggered(std::string action);
};
