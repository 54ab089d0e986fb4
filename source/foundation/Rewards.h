#pragma once

#include <string>
#include <vector>

#include "engine/OrderedMap.h"
#include "engine/Vector2.h"
#include "foundation/RegularData.h"

// Gives rewards to the player and takes prices; Stock.h tells how each kind is kept.
namespace Utilities {

// What the analytics service is told: a collection type for something free, an action type for
// something paid or traded. A collection type keeps its "ads_reward" only for the rewards listed in
// `fromAdverts`; an empty list means all.
struct RewardTags {
  std::string freeCollectionType = {};
  std::vector<int> fromAdverts = {};
  std::string actionType = {};
  double price = 0;
};

// Shows what was gained at a point of the world, if asked to.
void AddRegular(const std::vector<RegularData>& rewards, bool useAnim, Vector2 worldPosition = {},
                const RewardTags& tags = {});
void AddRegular(const RegularData& reward, bool useAnim, const std::string& freeCollectionType = {});
// For what was given before the player could look.
void ShowGain(const std::vector<RegularData>& rewards, Vector2 worldPosition = {});

// Only currencies and boosters can be paid with, and of boosters one at a time.
void SubtractRegular(const std::vector<RegularData>& prices, const std::string& actionType);
void SubtractRegular(const RegularData& price, const std::string& actionType);

// How much of this the player has; -1 for what isn't counted.
double GetRegularOwned(const RegularData& reward);

// Amounts by name. Throws when a name comes twice.
OrderedMap<std::string, int> RegularDataToDictionary(const std::vector<RegularData>& rewards);
OrderedMap<std::string, int> RegularDataToDictionary(const RegularData& reward);

// Where the cloud keeps them; "$uid" stands for the player's id.
std::vector<std::string> GetBackendDbPathList(const std::vector<RegularData>& rewards);

}  // namespace Utilities
