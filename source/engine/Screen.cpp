/*
 * Holds the pixel size and the notch widths, from which the canvas measures are worked out on each
 * call.
 */
#include "engine/Screen.h"

#include <algorithm>

#include "engine/RunState.h"

namespace Screen {
namespace {
struct State {
  Vector2 pixels{1600, 900};
  Vector2 notches;
};
RunState<State> state;
}  // namespace

Event<> changed;

float UnitsPerPixel() { return std::max(2000 / state->pixels.x, 1125 / state->pixels.y); }
Vector2 Pixels() { return state->pixels; }
Vector2 Size() { return state->pixels * UnitsPerPixel(); }

Box SafeArea() {
  const Vector2 half = Size() / 2;
  return {{-half.x + state->notches.x, -half.y}, {half.x - state->notches.y, half.y}};
}

void SetPixels(int width, int height) {
  // At least 1, since UnitsPerPixel divides by both.
  const Vector2 pixels{static_cast<float>(std::max(width, 1)), static_cast<float>(std::max(height, 1))};
  if (pixels == state->pixels) return;
  state->pixels = pixels;
  changed();
}

void SetNotches(float left, float right) {
  state->notches = {left, right};
  changed();
}

}  // namespace Screen
