#pragma once

#include "engine/Component.h"

// Lies over a picture that is still loading; a band of light sweeps over it.
class LoadingPlaceholder final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;
  void OnDisable() override;

  Ref<SceneObject> shimmer;
};
