/*
 * Scales a background evenly by the larger ratio of screen to rectangle, but never below 1, when
 * it is enabled and at each change of the screen.
 */
#include "shell/CoversScreen.h"

#include <algorithm>

#include "engine/Classes.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Screen.h"

template struct Registered<CoversScreen>;

void CoversScreen::OnEnable() {
  Fit();
  Screen::changed.Add(this, &CoversScreen::Fit);
}

void CoversScreen::OnDisable() { Screen::changed.Remove(this); }

void CoversScreen::Fit() {
  // A 1000 x 2000 picture on a 1500 x 2200 screen gives 1.5 and 1.1, so it grows by 1.5.
  const Vector2 share = Screen::Size() / object->Rect()->Size();
  object->SetLocalScale(std::max({1.f, share.x, share.y}));
}
