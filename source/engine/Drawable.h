#pragma once

#include "engine/Box.h"
#include "engine/Component.h"
#include "engine/SortingLayer.h"
#include "engine/Tinted.h"

class Painter;

// Anything that is drawn. What lies on a canvas is drawn in the canvas's place in the order, all
// else in its own.
class Drawable : public Component, public Tinted {
 public:
  void Describe(Fields& f) override;

  // Draws in the object's own units.
  virtual void Draw(Painter& painter) = 0;
  // What it covers, in the object's own units.
  virtual Box Bounds() const = 0;

  Color GetTint() const override { return color; }
  void SetTint(Color tint) override { color = tint; }

  Color color;
  SortingLayer sortingLayer = SortingLayer::Default;
  int sortingOrder = 0;
  // 0 as it is, 1 without colours (things that are switched off).
  float grey = 0;
};
