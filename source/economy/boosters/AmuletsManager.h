#pragma once

#include <string_view>

// The counts of boosters that the player owns. An id outside the table is an error.
class AmuletsManager {
 public:
  int GetCurrentAmuletOwned(int id) const;
  // Both give the new count.
  int IncreaseCurrentAmuletOwned(int id, int amount, std::string_view freeCollectionType = {},
                                 std::string_view actionType = {});
  int DecreaseCurrentAmuletOwned(int id, std::string_view actionType = {});
};
