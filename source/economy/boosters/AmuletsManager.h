#pragma once

#include <string>
#include <string_view>

// The boosters that the player owns, by AmuletID. An id outside the table is an error. Whatever shows their
// counts listens to ItemCounter::itemsChanged.
class AmuletsManager {
 public:
  // From now on, rewards and prices of boosters go through here.
  AmuletsManager();

  int GetCurrentAmuletOwned(int id) const;
  // Both give the new count. The texts tell reports where the change came from; without one there is
  // no report. Callers check first whether there is one to take.
  int IncreaseCurrentAmuletOwned(int id, int amount, std::string_view freeCollectionType = {},
                                 std::string_view actionType = {});
  int DecreaseCurrentAmuletOwned(int id, std::string_view actionType);

  // In the player's language.
  std::string GetName(int id) const;
  std::string GetDescription(int id) const;
  std::string GetUsageInfo(int id) const;
  int GetPrice(int id) const;
};

AmuletsManager& Amulets();
