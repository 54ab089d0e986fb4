#pragma once

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Pointer.h"

// A switch. Its knob or mark shows the state.
class Toggle final : public Component, public IPointerHandler {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;
  void OnClick(const PointerEvent&) override;

  Event<bool> changed;
  bool IsOn() const { return isOn; }
  // Raises `changed` if the state is new.
  void SetOn(bool on);

  bool interactable = true;
  // Shown only while it is on.
  Ref<SceneObject> mark;
  // Slides from left to right by this way when it is switched on.
  Ref<SceneObject> knob;
  float knobWay = 0;

 private:
  void Show(bool animated);
  bool isOn = false;
};
