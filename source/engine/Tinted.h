#pragma once

#include "engine/Color.h"

class SceneObject;

// Something with a colour and alpha of its own: sprites, images, texts, canvas groups.
class Tinted {
 public:
  virtual ~Tinted() = default;
  virtual Color GetTint() const = 0;
  virtual void SetTint(Color tint) = 0;

  // What fading an object fades: its canvas group, else the first image, text or sprite on it.
  static Tinted& On(const SceneObject& object);
};
