#pragma once

#include <string>

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Pointer.h"
#include "engine/Tween.h"

class Image;
struct Sprite;

// Makes its object a button: it goes down under the finger and calls its listeners when tapped. What
// lies on its face (label, icon) goes down with it.
class Button final : public Component, public IPointerHandler {
 public:
  // Adds to each button what all of them have, such as a sound.
  inline static void (*equip)(Button&) = nullptr;

  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnEnable() override;
  void OnDisable() override;
  void OnPointerDown(const PointerEvent&) override;
  void OnPointerUp(const PointerEvent&) override;
  void OnPointerExit(const PointerEvent&) override;
  void OnClick(const PointerEvent&) override;

  Event<> clicked;
  Event<> refused;  // a tap only shook it
  // Raises the click as a tap would; nothing happens while it is not interactable.
  void Click();

  // Also false while a canvas group above it is not.
  bool IsInteractable() const;
  // A button that is off is grey, and a tap shakes it.
  void SetInteractable(bool on);
  // Off for what can't be at this moment: the button looks as ever, and a tap shakes it.
  bool answers = true;
  // Takes over the sprites of another one's face and the outline of its label, to change colour.
  void LookLike(const Button& model);

  // The image that shows its state; without one, the image on the object itself.
  Ref<Image> face;
  const Sprite* pressedSprite = nullptr;
  const Sprite* disabledSprite = nullptr;
  // Shrinks under the finger; off for large areas.
  bool animated = true;
  // Called when tapped, as in "Accept" or "OnButtonClick(close)": on the target or, without one, on
  // the first component that has it, on this object or above.
  std::string calls;
  Ref<Component> target;

 private:
  void Press(bool down);
  void Refuse();
  void ShowGrey();
  void ShowState();
  SceneObject& Face() const;

  bool interactable = true;
  bool isDown = false;
  bool isGrey = false;
  const Sprite* ownSprite = nullptr;
  const Sprite* shownSprite = nullptr;  // for its present state
  // The scale between presses. Whatever interrupts a press, the next one ends with it.
  Vector2 ownScale;
  bool atRest = true;
  Tween motion, shaking;
};
