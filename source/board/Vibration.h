#pragma once

#include <cstdint>

#include "foundation/kit/ComponentAssistant.h"

// The phone's vibrator. Of all that is asked for in a frame, the longest counts.
class Vibration final : public ComponentAssistant<Vibration> {
 public:
  void OnLateFrame() override;
  void Vibrate(std::int64_t milliseconds);

 private:
  std::int64_t vibrationTime = 0;
};
