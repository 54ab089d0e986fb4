/*
 * Turns a pointer's place into a value and the value into anchors. Pointer events and code both go
 * through SetValue, which limits the value, redraws by Show and then raises changed.
 */
#include "engine/Slider.h"

#include <algorithm>
#include <cmath>

#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"

template struct Registered<Slider>;

void Slider::Describe(Fields& f) {
  f("value", value)("low", low)("high", high)("wholeNumbers", wholeNumbers);
  f("interactable", interactable)("fill", fill)("knob", knob);
}

void Slider::OnEnable() { Show(); }
bool Slider::WantsPointer() const { return interactable && CanvasGroup::LetsInteract(*object); }
void Slider::OnPointerDown(const PointerEvent& event) { MoveTo(event); }
void Slider::OnDrag(const PointerEvent& event) { MoveTo(event); }

void Slider::SetValue(float newValue) {
  // The ends may be given in either order, so they are sorted for the clamp.
  newValue = std::clamp(wholeNumbers ? std::round(newValue) : newValue, std::min(low, high), std::max(low, high));
  // An unchanged value raises nothing, so a listener may set the same value again without a loop.
  if (newValue == value) return;
  value = newValue;
  Show();
  changed(value);
}

void Slider::MoveTo(const PointerEvent& event) {
  const SceneObject& way = knob && knob->Parent() ? *knob->Parent() : *object;
  const Box box = way.Rect()->LocalBox();
  if (box.Size().x <= 0) return;
  // On a way from -100 to 100, x = 50 is 0.75 of it; between 0 and 10 that gives 7.5, or 8 in
  // whole numbers.
  const float x = (way.WorldMatrix().Inverse() * event.worldPosition).x;
  SetValue(Lerp(low, high, std::clamp((x - box.min.x) / box.Size().x, 0.f, 1.f)));
}

void Slider::Show() {
  const float part = high == low ? 0 : std::clamp((value - low) / (high - low), 0.f, 1.f);
  if (fill) {
    fill->SetActive(part > 0);
    fill->Rect()->anchorMax.x = part;
  }
  if (knob) knob->Rect()->anchorMin.x = knob->Rect()->anchorMax.x = part;
}
