#pragma once

#include "engine/Component.h"
#include "engine/SortingLayer.h"

// The ground of interface objects. A canvas at the top of a tree covers the screen, one in a
// world object lies there (100 units a world unit), one below another canvas sorts its part apart.
// Its object has a Rectangle.
class Canvas final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;
  void OnDisable() override;

  // Nested canvases follow the outer one unless this is set.
  bool overrideSorting = false;
  SortingLayer sortingLayer = SortingLayer::UICanvas;
  int sortingOrder = 0;
  // Whether taps reach it at all.
  bool takesTouches = true;
  // Lies in the world, seen by a camera.
  bool inWorld = false;

  // The outermost canvas of a tree that doesn't lie in the world.
  bool CoversScreen() const;
  // Whether an object lies on such a canvas. All others are seen by a camera.
  static bool IsOnScreen(const SceneObject& object);

 private:
  void Fit();
};
