#include "session/view/FieldArea.h"

#include "engine/Classes.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/Screen.h"
#include "session/view/GameCamera.h"

template struct Registered<FieldArea>;

void FieldArea::OnCreate() {
  if (auto* image = object->Get<Image>()) image->SetEnabled(false);
}

// The camera hears of a new screen from here: only now has the canvas its new size.
void FieldArea::OnEnable() {
  Refresh();
  Screen::changed.Add(this, &FieldArea::Refresh);
}

void FieldArea::OnDisable() { Screen::changed.Remove(this); }

void FieldArea::Refresh() {
  UpdateParameters();
  if (GameCamera::main) GameCamera::main->OnScreenResize();
}

void FieldArea::UpdateParameters() {
  position = object->Rect()->anchoredPosition;
  size = object->Rect()->Size();
  screen_size = object->Parent()->Rect()->Size();
}
