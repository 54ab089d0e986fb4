/*
 * Sets the camera's size from the aspect of the screen, once on enabling and again whenever the
 * screen changes, until it is disabled.
 */
#include "shell/CameraFitScreen.h"

#include "engine/Camera.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Screen.h"

template struct Registered<CameraFitScreen>;

void CameraFitScreen::Describe(Fields& f) {
  f("unitsSize", unitsSize)("targetAspect", targetAspect)("maxWidth", maxWidth)("maxHeight", maxHeight);
  f("priorityConstraint", priorityConstraint);
}

void CameraFitScreen::OnEnable() {
  ComputeResolution();
  Screen::changed.Add(this, &CameraFitScreen::ComputeResolution);
}

void CameraFitScreen::OnDisable() { Screen::changed.Remove(this); }

void CameraFitScreen::ComputeResolution() {
  const float aspect = Screen::Size().x / Screen::Size().y;
  const bool isTooHigh = unitsSize > maxHeight, isTooWide = aspect * unitsSize > maxWidth;
  // Size is half the height shown. With the defaults, 16:9 gives 5.625; at 4:3 it grows to 7.5,
  // which keeps the width at 20.
  float& size = object->Get<Camera>()->size;
  if (isTooWide && !(isTooHigh && priorityConstraint == Constraint::Potrait))
    size = maxHeight / (2 * aspect);
  else if (isTooHigh)
    size = maxHeight / 2;
  else
    size = unitsSize / 2 * (aspect > targetAspect ? 1 : targetAspect / aspect);
}
