#pragma once

#include <string>

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Pointer.h"

struct Sprite;

// Makes its object a button: it shrinks under the finger and calls its listeners when tapped.
class Button : public Component, public IPointerHandler {
 public:
  void Describe(Fields& f) override;
  void OnDisable() override;
  void OnPointerDown(const PointerEvent&) override;
  void OnPointerUp(const PointerEvent&) override;
  void OnPointerExit(const PointerEvent&) override;
  void OnClick(const PointerEvent&) override;

  Event<> clicked;
  // Raises the click as a tap would; nothing happens while it is not interactable.
  void Click();

  bool IsInteractable() const { return interactable; }
  // A button that is off is grey, and a tap shakes it.
  void SetInteractable(bool on);

  const Sprite* pressedSprite = nullptr;
  // Shrinks under the finger; off for large areas.
  bool animated = true;
  // Played when tapped; empty for silence.
  std::string sound = "button_click";
  // Bound in templates: a component on this object or above it, and one of its operations.
  Ref<Component> target;
  std::string operation;

 private:
  void ShowPressed(bool pressed);

  bool interactable = true;
  bool pressed = false;
  const Sprite* releasedSprite = nullptr;
};
