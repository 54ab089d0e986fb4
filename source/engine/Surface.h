#pragma once

#include "engine/Vector2.h"

// Memory to draw on in place of a window. It goes with the context in which it was made.
class Surface {
 public:
  // Gives it that many pixels. False when it has them already; else they are empty, and it is drawn on from now on.
  bool Fit(Vector2 pixels);
  // OpenGL's name for it.
  unsigned Id() const { return id; }

 private:
  unsigned id = 0, texture = 0;
  Vector2 size;
};
