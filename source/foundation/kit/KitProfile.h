#pragma once

#include "foundation/kit/ItemID.h"

// What the board kit's own profile of the player tells the few who ask for it. The game keeps its players in PlayerData
// and has no such profile, so all of it is 0 unless spare/CurrentUser.h answers.
struct KitProfile {
  struct LevelStatistic {
    int bestScore = 0;
    int totalCount = 0;  // times played
    int successedCount = 0;
    int failedCount = 0;
    int escapedCount = 0;
  };
  int (*item)(ItemID) = [](ItemID) { return 0; };
  LevelStatistic (*level)(int number) = [](int) { return LevelStatistic(); };
  int (*sessionCount)() = [] { return 0; };
};

inline KitProfile kitProfile;
