/*
 * Fades a picture from the colour it shows to a new one. SetTargetColor notes start, goal and
 * time; OnFrame works out the colour between them.
 */
#include "session/rules/ColoredBackground.h"

#include <algorithm>

#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Image.h"

template struct Registered<ColoredBackground>;

void ColoredBackground::Describe(Fields& f) { f("emptyColor", emptyColor)("delay", delay); }

void ColoredBackground::OnCreate() {
  image = object->Get<Image>();
  image->color = currentColor = targetColor = emptyColor;
}

void ColoredBackground::OnFrame() {
  // delay must be above 0. At 0.15 of 0.3 seconds the colour is halfway.
  const float part = static_cast<float>(Clock::RealTime() - actionTime) / delay;
  image->color = Lerp(currentColor, targetColor, std::min(part, 1.f));
}

void ColoredBackground::SetTargetColor(Color color, float part) {
  if (!main) return;
  // Starting from the colour on show avoids a jump when a fade is interrupted.
  main->currentColor = main->image->color;
  main->targetColor = Lerp(main->emptyColor, color, part);
  main->actionTime = Clock::RealTime();
}

void ColoredBackground::SetEmpty() {
  if (main) SetTargetColor(main->emptyColor, 1);
}
