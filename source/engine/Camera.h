#pragma once

#include <string>
#include <vector>

#include "engine/Box.h"
#include "engine/Component.h"

// A flat view of the world. Canvases have a view of their own and don't follow it.
class Camera final : public Component {
 public:
  void Describe(Fields& f) override;

  // Half the height that it shows, in world units.
  float size = 5.625f;
  // Layers of objects that it shows; empty means all that no other camera names.
  std::vector<std::string> layers;

  // The camera tagged "MainCamera".
  static Camera* Main();
  // The one that shows an object.
  static Camera* For(const SceneObject& object);

  // Screen points are canvas units from the screen's middle, as canvases use them.
  Vector2 ToScreen(Vector2 world) const;
  Vector2 ToWorld(Vector2 screen) const;
  // Where an object is seen in this camera's world, also when it lies on a canvas over the screen.
  Vector2 PlaceOf(const SceneObject& shown) const;
  // Where a canvas over the screen has a point of the main camera's world; the point itself without a camera.
  static Vector2 OnCanvas(Vector2 world);
  // What an object covers of the screen, whoever shows it: its rectangle, its tap area or its picture.
  static Box OnScreen(const SceneObject& shown);
};
