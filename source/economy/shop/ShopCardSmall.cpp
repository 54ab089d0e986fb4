/*
 * Writes what a row gives as one line, in place of the headline and prizes, by overriding the step
 * that ShopCard::UpdateView calls for rewards.
 */
#include "economy/shop/ShopCardSmall.h"

#include "economy/shop/ShopDataRow.h"
#include "engine/Classes.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/RewardTexts.h"
#include "foundation/Utilities.h"

template struct Registered<ShopCardSmall>;

// Of what comes day after day, one day is shown.
void ShopCardSmall::ShowRewards() {
  std::vector<RegularData> rewards = Utilities::ParseRegular(data->Items);
  // The day's rewards are joined by commas in additionalData; ParseRegular gets them with bars
  // instead.
  if (!rewards.empty() && rewards.front().type == RegularType::DailyReward)
    rewards = Utilities::ParseRegular(Utilities::Replace(rewards.front().additionalData, ",", "|"));
  std::string line;
  // The plus stands between rewards, so the first has none before it.
  for (const RegularData& one : rewards)
    line += (line.empty() ? "" : " + ") + Utilities::GetIcon(one.texture) + " " + one.amountString;
  reward->SetText(line);
}
