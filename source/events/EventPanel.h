#pragma once

#include "engine/Callback.h"
#include "engine/RunState.h"

// The buttons of running events beside the window before a level. None are held yet.
class EventPanel {
 public:
  static EventPanel& Instance() { return OneARun<EventPanel>(); }
  void TweenInItem(Callback<> = {}) {}
  void TweenOutItem(Callback<> onComplete = {}) { onComplete(); }
  // As if the player had pressed that event's button.
  void PressMovesCollector() {}
};
