#pragma once

#include "engine/Drawable.h"

// Something drawn on a canvas, in its object's rectangle.
class Graphic : public Drawable {
 public:
  void Describe(Fields& f) override;
  Box Bounds() const override;

  // Takes the taps that meet its rectangle, so that nothing behind it gets them.
  bool takesTouches = true;
};
