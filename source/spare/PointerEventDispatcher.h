#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Pointer.h"

// Lets others hear what the pointer does on its object.
class PointerEventDispatcher final : public Component, public IPointerHandler, public IDragHandler {
 public:
  void OnClick(const PointerEvent&) override { PointerClick(*object); }
  void OnPointerDown(const PointerEvent&) override;
  void OnPointerUp(const PointerEvent&) override;
  void OnPointerEnter(const PointerEvent&) override { PointerEnter(*object); }
  void OnPointerExit(const PointerEvent&) override { PointerExit(*object); }
  void OnDrag(const PointerEvent&) override { PointerDrag(*object); }
  void OnLateFrame() override;
  void OnDisable() override { pointerDown = false; }

  Event<SceneObject&> PointerClick, PointerDown, PointerUp, PointerEnter, PointerExit, PointerDrag;
  // With each frame in which it is held.
  Event<SceneObject&> PointerPress;
  bool pointerDown = false;
};
