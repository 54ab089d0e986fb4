#pragma once

#include "engine/RunState.h"

// The star box, filled by the stars of won levels. It is closed yet.
class LevelStar {
 public:
  static LevelStar& Instance() { return OneARun<LevelStar>(); }
  void IncreaseCounter(int) {}
  bool shouldEarnBonusStar = false;
  // The box lacks more than one star.
  bool ShouldShowBonusAd() const { return false; }
  void ResetBonusStar() { shouldEarnBonusStar = false; }
};
