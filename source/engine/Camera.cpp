#include "engine/Camera.h"

#include <algorithm>

#include "engine/Canvas.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Screen.h"
#include "engine/World.h"

static const Registered<Camera> registered;

void Camera::Describe(Fields& f) { f("size", size)("layers", layers); }

Camera* Camera::Main() {
  const SceneObject* object = World::FindByTag("MainCamera");
  return object ? object->Get<Camera>() : nullptr;
}

Camera* Camera::For(const SceneObject& shown) {
  for (Camera* camera : World::FindAll<Camera>())
    if (camera->IsEnabled() &&
        std::find(camera->layers.begin(), camera->layers.end(), shown.layer) != camera->layers.end())
      return camera;
  return Main();
}

Vector2 Camera::ToScreen(Vector2 world) const { return (world - object->Position()) * (Screen::Size().y / 2 / size); }

Vector2 Camera::ToWorld(Vector2 screen) const { return object->Position() + screen * (size / (Screen::Size().y / 2)); }

Vector2 Camera::PlaceOf(const SceneObject& shown) const {
  constexpr float canvasUnits = 100;  // a world unit
  return Canvas::IsOnScreen(shown) ? ToWorld(shown.Position() * canvasUnits) : shown.Position();
}
