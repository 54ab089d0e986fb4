#pragma once

#include "engine/Vector2.h"

struct PointerEvent {
  Vector2 position;       // canvas units from the middle of the screen
  Vector2 worldPosition;  // as the camera of the object that was hit sees it
  Vector2 delta;          // since the last frame
};

// Implemented by components that want to know of taps on their object. The front-most object under
// the pointer takes the tap; if it has no handler, its ancestors are asked.
class IPointerHandler {
 public:
  virtual ~IPointerHandler() = default;
  // False lets the event go on to an ancestor with a handler.
  virtual bool WantsPointer() const { return true; }
  virtual void OnPointerDown(const PointerEvent&) {}
  virtual void OnPointerUp(const PointerEvent&) {}
  // Down and up on the same object, and no drag of another one in between.
  virtual void OnClick(const PointerEvent&) {}
  virtual void OnPointerEnter(const PointerEvent&) {}
  virtual void OnPointerExit(const PointerEvent&) {}
};

// A press that moves becomes a drag of the first object, from the tapped one upwards, that wants it.
class IDragHandler {
 public:
  virtual ~IDragHandler() = default;
  virtual bool WantsDrag() const { return true; }
  virtual void OnDragBegin(const PointerEvent&) {}
  virtual void OnDrag(const PointerEvent&) {}
  virtual void OnDragEnd(const PointerEvent&) {}
};
