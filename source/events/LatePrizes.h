#pragma once

#include <vector>

#include "foundation/Rewards.h"

// Prizes that were reached and not taken before their event ended: in a level, offline or away. They are the player's
// at once. Home shows all of them in one window, once it's quiet.
namespace LatePrizes {

// The caller notes in the same save that they were paid.
void Pay(const std::vector<RegularData>& prizes, const Utilities::RewardTags& tags);

}  // namespace LatePrizes
