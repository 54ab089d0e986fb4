#pragma once

#include "engine/Component.h"
#include "engine/Tinted.h"

// Fades and switches off all that lies below it.
class CanvasGroup final : public Component, public Tinted {
 public:
  void Describe(Fields& f) override;

  Color GetTint() const override { return {1, 1, 1, alpha}; }
  void SetTint(Color tint) override { alpha = tint.a; }

  float alpha = 1;
  bool interactable = true;
  // False lets taps through to what lies behind.
  bool blocksTouches = true;

  // False when a group on the object or above it is not interactable.
  static bool LetsInteract(const SceneObject& object);
};
