#pragma once

#include "engine/Box.h"
#include "engine/Event.h"

// The phone's screen, or the window. All lengths are canvas units: 1125 high and at least 2000
// wide; screens narrower than 16:9 keep 2000 and are higher.
namespace Screen {

Vector2 Size();
Vector2 Pixels();
// The part that no notch covers, from the middle of the screen.
Box SafeArea();
float UnitsPerPixel();

// Raised after the size or the safe area changed.
extern Event<> changed;

// Sets the drawing size. The window calls it; headless runs and tests do it by hand.
void SetPixels(int width, int height);
// The width of the notches at the left and right, in canvas units.
void SetNotches(float left, float right);

}  // namespace Screen
