/*
 * Shows the mean of 1 / seconds over the frames of half a second: frames of 20 and 10 ms give (50
 * + 100) / 2 = 75.00.
 */
#include "developer/FPSCounter.h"

#include <cstdio>

#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"

template struct Registered<FPSCounter>;

static constexpr float updateInterval = 0.5f;

void FPSCounter::OnFrame() {
  const float seconds = Clock::RealFrameTime();
  // A frame without length would divide by zero.
  if (seconds <= 0) return;
  timeleft -= seconds;
  accum += 1 / seconds;
  ++frames;
  if (timeleft > 0) return;
  char shown[16];
  std::snprintf(shown, sizeof shown, "%.2f", accum / static_cast<float>(frames));
  object->Get<Text>()->SetText(shown);
  accum = 0;
  frames = 0;
  timeleft = updateInterval;
}
