#pragma once

#include "engine/Component.h"

// Tells on the button that leaves a level that it costs a heart.
class LeaveCost final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnFrame() override;

  Ref<SceneObject> heart;
};
