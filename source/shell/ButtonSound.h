#pragma once

#include "engine/Component.h"
#include "engine/Pointer.h"

// Lets the button on its object be heard, as each of them is: under the finger, when tapped, and when the finger slides
// off.
class ButtonSound final : public Component, public IPointerHandler {
 public:
  void OnFirstFrame() override;
  void OnPointerDown(const PointerEvent&) override;
  void OnPointerUp(const PointerEvent&) override { isDown = false; }
  void OnPointerExit(const PointerEvent&) override;

 private:
  bool isDown = false;
};
