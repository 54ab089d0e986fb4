/*
 * Slides a panel between its shown and its hidden place. Both are derived from the position at
 * creation, the direction and the distance; startInside tells which of the two that position was.
 * TweenIn and TweenOut share Slide, which blocks touches on the way and calls back at the end.
 */
#include "shell/PanelController.h"

#include "engine/Camera.h"
#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"

template struct Registered<PanelController>;

namespace {
constexpr Vector2 ways[] = {{0, 1}, {0, -1}, {-1, 0}, {1, 0}};  // as in PanelDirection
}  // namespace

void PanelController::Describe(Fields& f) {
  f("hideDirection", hideDirection)("hideDistance", hideDistance)("startInside", startInside);
  f("disableOnTweenIn", disableOnTweenIn)("isGlobal", isGlobal)("timeScaleDependent", timeScaleDependent);
}

void PanelController::OnCreate() { initialPosition = object->Rect()->anchoredPosition; }

// Both change together: if only the object moved, the next slide would lead back to the old x.
void PanelController::HangAt(float x) { object->Rect()->anchoredPosition.x = initialPosition.x = x; }

void PanelController::TweenIn(Callback<> onComplete) { Slide(true, std::move(onComplete)); }
void PanelController::TweenOut(Callback<> onComplete) { Slide(false, std::move(onComplete)); }

Vector2 PanelController::WayOut() const {
  return ways[static_cast<int>(hideDirection)] * static_cast<float>(hideDistance);
}

Vector2 PanelController::RestingPlace(const SceneObject& object) {
  const auto* panel = object.GetAbove<PanelController>();
  // WayIn counts in canvas units, so it is converted before it is added to a place in the world.
  return object.Position() + (panel ? panel->WayIn() / Camera::canvasUnits : Vector2());
}

Vector2 PanelController::WayIn() const {
  return (startInside ? initialPosition - WayOut() : initialPosition) - object->Rect()->anchoredPosition;
}

void PanelController::Slide(bool in, Callback<> onComplete) {
  // A disabled panel neither moves nor calls back, so nobody should wait for it.
  if (disabled) return;
  slide.Kill();
  // An earlier way out may have hidden the object.
  object->SetActive(true);
  SetTakesTouches(false);
  isTweening = true;

  // With UP, 250 and a start at y 0, the hidden place is y 250. If startInside is set, 0 is the
  // hidden place and -250 the shown one.
  const Vector2 target = in == startInside ? initialPosition + (in ? -WayOut() : WayOut()) : initialPosition;
  slide = TweenAnchored(object, target, 0.5f).Ease(in ? Ease::OutSine : Ease::InSine);
  if (!timeScaleDependent) slide.RealTime();
  if (isGlobal) slide.Id("global");
  slide.OnDone(this, [this, in, onComplete] {
    if (!in && disableOnTweenIn) object->SetActive(false);
    // The panel may have been disabled during the slide and must then stay closed to touches.
    SetTakesTouches(!disabled);
    tweenedIn = in;
    isTweening = false;
    // Comes last, so that the callback finds the new state and can start another slide.
    onComplete();
  });
}

void PanelController::SetTakesTouches(bool on) {
  if (auto* group = object->Get<CanvasGroup>()) group->blocksTouches = on;
}

void PanelController::SetDisabled(bool isOff) {
  disabled = isOff;
  object->Get<CanvasGroup>()->alpha = isOff ? 0.f : 1.f;
  SetTakesTouches(!isOff);
}
