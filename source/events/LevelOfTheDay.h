#pragma once

#include <vector>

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

  static LevelOfTheDay& Instance() {
    static LevelOfTheDay event;
    return event;
  }
  LevelOfTheDayClass* currentActiveEvent = nullptr;
};
