#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/OrderedMap.h"
#include "engine/Vector2.h"
#include "foundation/RegularData.h"

// Where a reward text has its amount: nowhere, "50 money", or "money + 50".
enum class ParseRegularFormat { Normal, NormalWithAmount, NormalWithAmountPlus, Chest, ItemCollection, Quest };

// Rewards and prices are written as texts in tables, settings and the cloud:
//   "50 money|2 gem"                       both
//   "120 infinite_life,60 infinite_drill"  one of them by chance
//   "50-100 money,2 booster"               any amount between; any booster
//   "3 daily_reward '20 gem'"              20 gems on each of three days
namespace Utilities {

// --- Reading. Throws for an unknown name or an amount that is no number. `uniqueRewards` are those
// given already, which a booster drawn by chance must not repeat.
std::vector<RegularData> ParseRegular(std::string_view text, ParseRegularFormat format,
                                      const std::vector<RegularData>* uniqueRewards = nullptr);
// Those of one type and name are added up.
std::vector<RegularData> ParseRegular(const std::vector<std::string>& texts, ParseRegularFormat format,
                                      const std::vector<RegularData>* uniqueRewards = nullptr);
// Cuts the texts at each "|".
std::vector<std::string> GetPureRegularItemList(const std::vector<std::string>& texts);

// --- Giving and taking
// What the analytics service is told about a reward: a collection type for something free, an action
// type for something paid or traded. Only rewards listed in `fromAdverts` keep an "ads_reward" type.
struct RewardTags {
  std::string freeCollectionType;
  std::vector<int> fromAdverts = {};
  std::string actionType = {};
  double price = 0;
};
// Shows what was gained at a point of the world, if asked to.
void AddRegular(const std::vector<RegularData>& rewards, bool useAnim, Vector2 worldPosition = {},
                const RewardTags& tags = {});
void AddRegular(const RegularData& reward, bool useAnim, const std::string& freeCollectionType = {});
// Only currencies and boosters can be paid with, and of boosters one at a time.
void SubtractRegular(const std::vector<RegularData>& prices, const std::string& actionType);
void SubtractRegular(const RegularData& price, const std::string& actionType);

// --- Asking
// How much of this the player has; -1 for what isn't counted.
double GetRegularOwned(const RegularData& reward);
// Amounts by name. Throws when a name comes twice.
OrderedMap<std::string, int> RegularDataToDictionary(const std::vector<RegularData>& rewards);
// Where the cloud keeps them; "$uid" stands for the player's id.
std::vector<std::string> GetBackendDbPathList(const std::vector<RegularData>& rewards);

}  // namespace Utilities
