/*
 * Sets the anchors to the safe part of the screen, when enabled and at each change of the screen.
 */
#include "shell/SafeAreaPanel.h"

#include "engine/Classes.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Screen.h"

template struct Registered<SafeAreaPanel>;

void SafeAreaPanel::OnEnable() {
  Refresh();
  Screen::changed.Add(this, &SafeAreaPanel::Refresh);
}

void SafeAreaPanel::OnDisable() { Screen::changed.Remove(this); }

void SafeAreaPanel::Refresh() {
  constexpr Vector2 middle{0.5f, 0.5f};
  // The area is measured from the screen's middle: on a height of 1000, -500 to 450 gives the
  // anchors 0 and 0.95.
  object->Rect()->anchorMin = Screen::SafeArea().min / Screen::Size() + middle;
  object->Rect()->anchorMax = Screen::SafeArea().max / Screen::Size() + middle;
}
