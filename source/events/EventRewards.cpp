/*
 * Turns the reward text of an event into prizes, swapping coins for furniture while the entries
 * are still text.
 */
#include "events/EventRewards.h"

#include <algorithm>

#include "foundation/DataTexts.h"
#include "foundation/RewardTexts.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/FreeDecorPrices.h"

std::vector<RegularData> EventRewards::Draw(const std::string& text, const std::string& furniture) {
  std::vector<std::string> rewards = Utilities::Split(text, "|");
  const auto coins = std::ranges::find_if(rewards, [](auto& reward) { return reward.find("money") != reward.npos; });
  // The whole entry is replaced: "500 money|1 saw" becomes "free_decor_max_100:1" and "1 saw".
  // Without coins, nothing is swapped.
  if (!furniture.empty() && coins != rewards.end() && FreeDecorPrices::HasRoom() &&
      FreeDecorData::Instance()->CanGetFreeDecor(furniture))
    *coins = furniture;
  return Utilities::ParseRegular(rewards);
}
