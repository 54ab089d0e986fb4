/*
 * Turns pointer events into a pressed look, a click or a refusal. Press moves the face's children
 * and tweens the scale; a tap ends in Click, which raises the event and then calls the named
 * operation, or in Refuse, which shakes the button. ShowState works out sprite and grey from
 * interactable and isDown, so it has to run after either changes.
 */
#include "engine/Button.h"

#include <cmath>
#include <numbers>

#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Log.h"
#include "engine/Operations.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/Text.h"

template struct Registered<Button>;

namespace {
constexpr float pressedScale = 0.95f;
constexpr float drop = 8;  // of what lies on the button, in canvas units
}  // namespace

void Button::Describe(Fields& f) {
  f("interactable", interactable)("animated", animated)("calls", calls)("target", target);
  f("face", face)("pressedSprite", pressedSprite)("disabledSprite", disabledSprite);
}

void Button::OnFirstFrame() {
  if (equip) equip(*this);
}

void Button::OnEnable() { ShowState(); }
// Lets go, so that the button doesn't come back with its children still lowered.
void Button::OnDisable() { Press(false); }

bool Button::IsInteractable() const { return interactable && (!object || CanvasGroup::LetsInteract(*object)); }

void Button::SetInteractable(bool on) {
  if (interactable == on) return;
  Press(false);
  interactable = on;
  ShowState();
}

void Button::LookLike(const Button& model) {
  // Both faces need an Image. ShowState below finds a sprite it didn't set itself and takes it as
  // the button's own.
  Face().Get<Image>()->sprite = model.Face().Get<Image>()->sprite;
  pressedSprite = model.pressedSprite;
  disabledSprite = model.disabledSprite;
  const Text* modelLabel = model.Face().GetBelow<Text>(true);
  for (Text* label : Face().GetAllBelow<Text>(true))
    if (modelLabel) label->outlineColor = modelLabel->outlineColor;
  ShowState();
}

void Button::OnPointerDown(const PointerEvent&) {
  if (IsInteractable()) Press(true);
}
void Button::OnPointerUp(const PointerEvent&) { Press(false); }
void Button::OnPointerExit(const PointerEvent&) { Press(false); }

void Button::OnClick(const PointerEvent&) {
  // Asks for the button's own switch, not for the groups above: under a group that is off, Click
  // returns quietly and nothing shakes.
  if (interactable && answers)
    Click();
  else
    Refuse();
}

void Button::Click() {
  if (!IsInteractable()) return;
  clicked();
  if (calls.empty()) return;
  if (!(target ? Operations::Call(*target, calls) : Operations::CallFrom(*object, calls)))
    Log::Error("[Button] " + object->Path() + ": nothing has the operation " + calls);
}

void Button::Press(bool down) {
  // Keeps the shift below in balance: a finger that leaves and then lifts releases twice, and the
  // second time would raise the children 8 units too far.
  if (down == isDown) return;
  isDown = down;
  ShowState();
  for (SceneObject* child : Face().Children())
    if (Rectangle* rect = child->Rect()) rect->anchoredPosition.y += down ? -drop : drop;
  if (!animated) return;
  // Taken only at rest. A press on the way back up, say at 0.97 of a scale of 1, would otherwise
  // make 0.97 the button's own scale, and it would shrink a little with each such tap.
  if (atRest) ownScale = object->LocalScale();
  atRest = false;
  motion.Kill();
  motion = TweenScale(object, down ? ownScale * pressedScale : ownScale, down ? 0.06f : 0.2f);
  motion.Ease(down ? Ease::OutQuad : Ease::OutBack).RealTime().OnDone(this, [this] { atRest = !isDown; });
}

void Button::Refuse() {
  refused();
  // A second shake would start from a swung x and leave the button there.
  if (!shaking.Done()) return;
  shaking = Tweens::Make(object, 0.3f,
                         [object = object, x = object->LocalPosition().x](float part) {
                           // Three full swings of 9 units to each side; the sine is 0 at the end,
                           // which brings x back.
                           const float swing = 9 * std::sin(part * 6 * std::numbers::pi_v<float>);
                           object->SetLocalPosition({x + swing, object->LocalPosition().y});
                         })
                .Ease(Ease::Linear)
                .RealTime();
}

SceneObject& Button::Face() const { return face ? *face->object : *object; }

// What others have made grey stays so.
void Button::ShowGrey() {
  if (interactable && !isGrey) return;
  isGrey = !interactable;
  for (SceneObject* child : Face().Children())
    for (Drawable* drawable : child->GetAllBelow<Drawable>(true)) drawable->grey = isGrey;
  if (auto* image = Face().Get<Image>()) image->grey = isGrey && !disabledSprite;
}

void Button::ShowState() {
  ShowGrey();
  auto* image = Face().Get<Image>();
  if (!image) return;
  // Anything but the sprite set here last came from outside and is what the button returns to when
  // it is neither pressed nor off.
  if (image->sprite != shownSprite) ownSprite = image->sprite;  // somebody changed it
  const Sprite* special = !interactable ? disabledSprite : isDown ? pressedSprite : nullptr;
  image->sprite = shownSprite = special ? special : ownSprite;
}
