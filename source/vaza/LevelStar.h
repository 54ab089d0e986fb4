#pragma once

// The star box, filled by the stars of won levels. It is closed yet.
class LevelStar {
 public:
  static LevelStar& Instance() {
    static LevelStar box;
    return box;
  }
  void IncreaseCounter(int) {}
  bool shouldEarnBonusStar = false;
};
