/*
 * Finds what a fade changes on an object, and throws if there is nothing of the kind.
 */
#include "engine/Tinted.h"

#include <stdexcept>

#include "engine/CanvasGroup.h"
#include "engine/SceneObject.h"

Tinted& Tinted::On(const SceneObject& object) {
  if (auto* group = object.Get<CanvasGroup>()) return *group;
  if (auto* tinted = object.Get<Tinted>()) return *tinted;
  throw std::logic_error(object.Path() + " has nothing to fade");
}
