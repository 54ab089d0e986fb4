/*
 * Turns points of the world into points of the screen and back, and picks the camera that shows an
 * object. OnScreen takes an object's box through its world matrix and then through that camera;
 * objects on a canvas over the screen need no camera and are just scaled.
 */
#include "engine/Camera.h"

#include <algorithm>

#include "engine/BoxCollider.h"
#include "engine/Canvas.h"
#include "engine/Classes.h"
#include "engine/Drawable.h"
#include "engine/Fields.h"
#include "engine/Rectangle.h"
#include "engine/Screen.h"
#include "engine/World.h"

template struct Registered<Camera>;

void Camera::Describe(Fields& f) { f("size", size)("layers", layers); }

Camera* Camera::Main() {
  const SceneObject* object = World::FindByTag("MainCamera");
  return object ? object->Get<Camera>() : nullptr;
}

// The first enabled camera that names the object's layer wins over the main one. The result is
// null when there is neither.
Camera* Camera::For(const SceneObject& shown) {
  for (Camera* camera : World::FindAll<Camera>())
    if (camera->IsEnabled() &&
        std::find(camera->layers.begin(), camera->layers.end(), shown.layer) != camera->layers.end())
      return camera;
  return Main();
}

// With size 5.625 on a screen 1125 units high, a world unit becomes 562.5 / 5.625 = 100 canvas
// units, the same across and up.
Vector2 Camera::ToScreen(Vector2 world) const { return (world - object->Position()) * (Screen::Size().y / 2 / size); }

Vector2 Camera::ToWorld(Vector2 screen) const { return object->Position() + screen * (size / (Screen::Size().y / 2)); }

namespace {

constexpr float canvasUnits = 100;  // a world unit

// In the object's own units.
Box BoxOf(const SceneObject& object) {
  // The first that exists counts; an object with none of them shrinks to a point at its position.
  if (object.Rect()) return object.Rect()->LocalBox();
  if (const auto* collider = object.Get<BoxCollider>()) return Box::Around(collider->center, collider->size);
  if (const auto* drawable = object.Get<Drawable>()) return drawable->Bounds();
  return {};
}

}  // namespace

Vector2 Camera::PlaceOf(const SceneObject& shown) const {
  return Canvas::IsOnScreen(shown) ? ToWorld(shown.Position() * canvasUnits) : shown.Position();
}

Vector2 Camera::OnCanvas(Vector2 world) {
  const Camera* camera = Main();
  return camera ? camera->ToScreen(world) / canvasUnits : world;
}

Box Camera::OnScreen(const SceneObject& shown) {
  const Camera* camera = Canvas::IsOnScreen(shown) ? nullptr : For(shown);
  const Matrix matrix = shown.WorldMatrix();
  const auto place = [&](Vector2 point) {
    return camera ? camera->ToScreen(matrix * point) : matrix * point * canvasUnits;
  };
  const Box box = BoxOf(shown);
  const Vector2 first = place(box.min);
  // All four corners are needed: of a square turned by 45 degrees, min and max can land on the
  // same x, and the box would have no width.
  return Box{first, first}.With(place(box.max)).With(place({box.min.x, box.max.y})).With(place({box.max.x, box.min.y}));
}
