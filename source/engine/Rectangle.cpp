/*
 * Works out an interface object's box from its parent's, anew at each call. Where anchors span a
 * part of the parent, the question climbs from Size through ParentBox to the parent's own Size, so
 * nothing has to be told when a parent changes.
 */
#include "engine/Rectangle.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"

template struct Registered<Rectangle>;

void Rectangle::Describe(Fields& f) {
  f("anchorMin", anchorMin)("anchorMax", anchorMax)("pivot", pivot);
  f("anchoredPosition", anchoredPosition)("sizeDelta", sizeDelta);
}

Box Rectangle::ParentBox() const {
  const SceneObject* parent = object ? object->Parent() : nullptr;
  return parent && parent->Rect() ? parent->Rect()->LocalBox() : Box{};
}

Vector2 Rectangle::AnchorPoint() const {
  const Box box = ParentBox();
  return box.min + box.Size() * (anchorMin + (anchorMax - anchorMin) * pivot);
}

Vector2 Rectangle::Size() const {
  if (anchorMin == anchorMax) return sizeDelta;
  // Anchors from 0 to 1 on a parent 800 wide, with a sizeDelta of -20, give 780.
  return ParentBox().Size() * (anchorMax - anchorMin) + sizeDelta;
}

void Rectangle::SetSize(Vector2 size) {
  sizeDelta = size;
  if (anchorMin != anchorMax) sizeDelta -= ParentBox().Size() * (anchorMax - anchorMin);
}

Box Rectangle::LocalBox() const {
  // The pivot is the origin: a width of 100 with a pivot of 0.25 runs from -25 to 75.
  const Vector2 size = Size(), min = -(size * pivot);
  return {min, min + size};
}
