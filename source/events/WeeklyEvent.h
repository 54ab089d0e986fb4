#pragma once

#include "engine/RunState.h"

struct LevelDesign;

// The weekend's own levels. There are none yet.
class WeeklyEvent {
 public:
  struct Event {
    int CurrentLevel = 0;
    int CurrentLevelSet = 0;
    const LevelDesign* GetCurrentLevelDesign() const { return nullptr; }
  };

  static WeeklyEvent& Instance() { return OneARun<WeeklyEvent>(); }
  Event* currentActiveEvent = nullptr;
  // A level was given up.
  void FailLevel() {}
  bool ShouldShowWindow() const { return false; }
};
