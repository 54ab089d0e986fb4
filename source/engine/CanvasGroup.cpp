/*
 * Walks from an object up to its root, where a single enabled group that is not interactable is
 * enough for a no; without one the answer is yes.
 */
#include "engine/CanvasGroup.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"

template struct Registered<CanvasGroup>;

void CanvasGroup::Describe(Fields& f) {
  f("alpha", alpha)("interactable", interactable)("blocksTouches", blocksTouches);
}

bool CanvasGroup::LetsInteract(const SceneObject& object) {
  for (const SceneObject* above = &object; above; above = above->Parent())
    if (const auto* group = above->Get<CanvasGroup>(); group && group->IsEnabled() && !group->interactable)
      return false;
  return true;
}
