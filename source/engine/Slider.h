#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Pointer.h"

// A value between two ends, shown by a fill and a knob; players drag it, code sets it as a progress bar.
class Slider final : public Component, public IPointerHandler, public IDragHandler {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;
  void OnPointerDown(const PointerEvent&) override;
  void OnDrag(const PointerEvent&) override;
  bool WantsPointer() const override;
  bool WantsDrag() const override { return WantsPointer(); }

  // Also raised when code sets the value.
  Event<float> changed;
  float Value() const { return value; }
  void SetValue(float newValue);

  float low = 0;
  float high = 1;
  bool wholeNumbers = false;
  bool interactable = true;
  // Reaches from its left anchor as far as the value; hidden at the lower end.
  Ref<SceneObject> fill;
  // Its anchors move over its parent's width.
  Ref<SceneObject> knob;

 private:
  void MoveTo(const PointerEvent& event);
  void Show();
  float value = 0;
};
