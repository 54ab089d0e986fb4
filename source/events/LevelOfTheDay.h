#pragma once

#include <vector>

#include "engine/RunState.h"

struct LevelDesign;
struct RegularData;

// One special level a day. There is none yet.
class LevelOfTheDay {
 public:
  struct LevelOfTheDayClass {
    const LevelDesign* GetCurrentDesign() const { return nullptr; }
    void PlayLevel() {}
    bool IsComplete() const { return false; }
    void CompleteLevel() {}
    std::vector<RegularData> rewardsList;
  };

  static LevelOfTheDay& Instance() { return OneARun<LevelOfTheDay>(); }
  LevelOfTheDayClass* currentActiveEvent = nullptr;
  // Today's is unlocked and not won yet.
  bool IsWaiting() const { return false; }
  // A chance was lost; after three the day is over.
  void FailLevel() {}
  bool IsFail() const { return false; }
  int GetLevelLoseCount() const { return 0; }
  int currentLevelElement = 0;  // the number of its level
  // Today begins anew, if asked to with the tier and the wins in a row.
  void ResetEvent(bool /*withTier*/) {}
  // Coupons of a running season join its prizes, or leave them.
  void AddSeasonalReward() {}
  void RemoveSeasonalReward() {}
};
