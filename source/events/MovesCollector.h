#pragma once

#include "engine/RunState.h"

// Counts the moves left at the end of won levels for a prize. It is not held yet.
class MovesCollector {
 public:
  static MovesCollector& Instance() { return OneARun<MovesCollector>(); }
  bool HasUnlocked() const { return false; }
  bool IsAnyEventAvailable() const { return false; }
  void AddMovesCount(int) {}
  // It runs, and its last prize wasn't taken.
  bool CanPopUpWindow() const { return false; }
  // Coupons of a running season join its prizes, or leave them.
  void AddSeasonalReward() {}
  void RemoveSeasonalReward() {}
};
