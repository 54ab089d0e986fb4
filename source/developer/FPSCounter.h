#pragma once

#include "engine/Component.h"

// Writes the frames a second into the text on its object, twice a second.
class FPSCounter final : public Component {
 public:
  void OnFrame() override;

 private:
  float accum = 0;
  int frames = 0;
  float timeleft = 0;
};
