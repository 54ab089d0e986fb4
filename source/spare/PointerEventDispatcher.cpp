/*
 * Passes pointer events on to listeners, and repeats PointerPress late in each frame between a
 * press and its release, or until the component is disabled.
 */
#include "spare/PointerEventDispatcher.h"

#include "engine/Classes.h"

template struct Registered<PointerEventDispatcher>;

void PointerEventDispatcher::OnPointerDown(const PointerEvent&) {
  pointerDown = true;
  PointerDown(*object);
}

void PointerEventDispatcher::OnPointerUp(const PointerEvent&) {
  pointerDown = false;
  PointerUp(*object);
}

void PointerEventDispatcher::OnLateFrame() {
  if (pointerDown) PointerPress(*object);
}
