/*
 * Keeps a canvas that covers the screen as large as the screen. It fits when enabled and again at
 * each Screen::changed until it is disabled; canvases that don't cover the screen keep their own
 * scale and size.
 */
#include "engine/Canvas.h"

#include "engine/Camera.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Screen.h"

template struct Registered<Canvas>;

void Canvas::Describe(Fields& f) {
  f("overrideSorting", overrideSorting)("sortingLayer", sortingLayer)("sortingOrder", sortingOrder);
  f("takesTouches", takesTouches)("inWorld", inWorld);
}

void Canvas::OnEnable() {
  Fit();
  Screen::changed.Add(this, &Canvas::Fit);
}

void Canvas::OnDisable() { Screen::changed.Remove(this); }

bool Canvas::CoversScreen() const { return !inWorld && (!object->Parent() || !object->Parent()->GetAbove<Canvas>()); }

bool Canvas::IsOnScreen(const SceneObject& object) {
  // The walk goes on past nested canvases, since it is an outermost one further up that decides.
  for (const SceneObject* above = &object; above; above = above->Parent())
    if (const auto* canvas = above->Get<Canvas>(); canvas && canvas->CoversScreen()) return true;
  return false;
}

void Canvas::Fit() {
  if (!CoversScreen()) return;
  object->SetLocalScale(1 / Camera::canvasUnits);
  object->GetOrAdd<Rectangle>()->SetSize(Screen::Size());
}
