#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "foundation/RegularData.h"

// Where a reward text has its amount: nowhere, "50 money", or "money + 50".
enum class ParseRegularFormat { Normal, NormalWithAmount, NormalWithAmountPlus, Chest, ItemCollection, Quest };

// Rewards and prices are written as texts in tables, settings and the cloud:
//   "50 money|2 gem"                       both
//   "120 infinite_life,60 infinite_drill"  one of them by chance
//   "50-100 money,2 booster"               any amount between; any booster
//   "3 daily_reward '20 gem'"              20 gems on each of three days
namespace Utilities {

// Throws for an unknown name or an amount that is no number. `uniqueRewards` are those given
// already, which a booster drawn by chance must not repeat.
std::vector<RegularData> ParseRegular(std::string_view text,
                                      ParseRegularFormat format = ParseRegularFormat::NormalWithAmount,
                                      const std::vector<RegularData>* uniqueRewards = nullptr);
// Those of one type and name are added up.
std::vector<RegularData> ParseRegular(const std::vector<std::string>& texts,
                                      ParseRegularFormat format = ParseRegularFormat::NormalWithAmount,
                                      const std::vector<RegularData>* uniqueRewards = nullptr);
// Adds it to the one of its type and name, if there is one.
void Merge(std::vector<RegularData>& rewards, RegularData reward);
// Cuts the texts at each "|".
std::vector<std::string> GetPureRegularItemList(const std::vector<std::string>& texts);

// Minutes in their greatest unit: "2h".
std::string GetDurationText(double minutes);

}  // namespace Utilities
