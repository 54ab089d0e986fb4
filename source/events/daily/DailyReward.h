#pragma once

#include <string>
#include <vector>

#include "foundation/ShopRecords.h"

// Rewards that were bought for a number of days. They pay once a day; a day that nobody claims isn't
// lost, the next claim pays for it too.
namespace DailyReward {

// Purchases come by the event bus.
void SubscribeToEventBus();

// By id. Copies: a claim changes the record.
std::vector<DailyRewardItem> GetAllActiveDailyReward();
bool RewardCanClaim(const DailyRewardItem& reward);
bool AnyRewardToClaim();

void ClaimDailyReward(const std::string& id);
void ClaimAllDailyReward();

// --- Texts, as in "20 gems": one day's rewards, all that are left, and "3 / 30"
std::string GetDailyRewardString(const DailyRewardItem& reward);
std::string GetRewardLeftString(const DailyRewardItem& reward);
std::string GetDayString(const DailyRewardItem& reward);
// Shares of the days bought: claimed, and with those that can be claimed now.
float ClaimedPart(const DailyRewardItem& reward);
float PartWithDue(const DailyRewardItem& reward);

}  // namespace DailyReward
