#pragma once

#include <string>
#include <vector>

#include "foundation/RewardTexts.h"

// Draws one of several reward texts, the heavier the likelier.
class RewardChance {
 public:
  struct PairList {
    std::vector<std::string> rewardStr;
    std::vector<int> chance;  // one for each text; missing ones are set to 1 by the draw
  };

  // One reward for each list. Boosters that are drawn by chance differ from each other.
  static std::vector<RegularData> GenerateRewards(std::vector<PairList>& pairs,
                                                  ParseRegularFormat format = ParseRegularFormat::NormalWithAmount);
  // The index of one of the chances.
  static int Draw(const std::vector<int>& chances);
  static RegularData GenerateRewards(PairList& pair, ParseRegularFormat format, const std::vector<RegularData>& drawn);
};
