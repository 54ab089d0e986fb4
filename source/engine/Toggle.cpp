/*
 * Flips a switch on clicks and makes its mark and knob follow: at once in OnEnable, sliding in
 * SetOn.
 */
#include "engine/Toggle.h"

#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Tween.h"

template struct Registered<Toggle>;

void Toggle::Describe(Fields& f) {
  f("isOn", isOn)("interactable", interactable)("mark", mark)("knob", knob)("knobWay", knobWay);
}

void Toggle::OnEnable() { Show(false); }

void Toggle::OnClick(const PointerEvent&) {
  if (interactable && CanvasGroup::LetsInteract(*object)) SetOn(!isOn);
}

void Toggle::SetOn(bool on) {
  if (on == isOn) return;
  // Set before the listeners are called, so that IsOn tells them the new state.
  isOn = on;
  Show(true);
  changed(on);
}

void Toggle::Show(bool animated) {
  if (mark) mark->SetActive(isOn);
  if (!knob) return;
  // Otherwise an earlier slide would go on setting x, too.
  Tweens::Kill(knob);
  // A knobWay of 40 gives 20 or -20.
  const float x = isOn ? knobWay / 2 : -knobWay / 2;
  if (animated)
    TweenX(knob, x, 0.2f).Ease(Ease::OutBack).RealTime();
  else
    knob->SetLocalPosition({x, knob->LocalPosition().y});
}
