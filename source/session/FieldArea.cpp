/*
 * Measures the object's rectangle and its parent's size each time it is enabled, and only then
 * tells the game camera, if there is one, to fit the screen anew.
 */
#include "session/FieldArea.h"

#include "engine/Classes.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "session/GameCamera.h"

static const Registered<FieldArea> registered;

void FieldArea::OnCreate() {
  if (auto* image = object->Get<Image>()) image->SetEnabled(false);
}

void FieldArea::OnEnable() {
  UpdateParameters();
  if (GameCamera::main) GameCamera::main->OnScreenResize();
}

void FieldArea::UpdateParameters() {
  position = object->Rect()->anchoredPosition;
  size = object->Rect()->Size();
  screen_size = object->Parent()->Rect()->Size();
}
