/*
 * Pays bought packages out in daily portions. A purchase adds days to an entry in the player's
 * private data, where max is the number of days bought and count the number still to pay. Claiming
 * pays the days that have passed since the last claim, as far as count allows, and removes an
 * entry that is used up. The remaining methods turn an entry into texts and progress for display.
 */
#include "events/daily/DailyReward.h"

#include <algorithm>

#include "foundation/CooldownManager.h"
#include "foundation/DataTexts.h"
#include "foundation/Days.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusData.h"
#include "foundation/EventBusType.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "services/WrapperClass.h"

namespace {

auto& All() { return SaveManager::privateData().dailyRewards; }

// A claim that lies weeks ahead was made by a wrong clock: then one day is due.
int ElapsedDays(const DailyRewardItem& reward) {
  const int days = Days::Since(reward.lastClaim);
  // A last claim ten days ahead gives -10 and so one due day. One that is three days ahead gives
  // 0, and the player waits until the clock has caught up.
  return days < -7 ? 1 : std::max(0, days);
}

int DueDays(const DailyRewardItem& reward) { return std::min(ElapsedDays(reward), reward.count); }

std::string Texts(const DailyRewardItem& reward, int times) {
  std::string text;
  for (const RegularData& one : Utilities::ParseRegular(reward.reward)) {
    const int amount = one.amount * times;
    const std::string shown =
        IsPeriod(one.type) ? CooldownManager::GetPeriodText(amount * 60.) : std::to_string(amount);
    text += (text.empty() ? "" : ", ") + shown + " " + Utilities::GetIcon(one.texture);
  }
  return text;
}

// The first day is due at once.
void AddDailyReward(EventBusData::DailyRewardData bought) {
  // Buying again while an entry runs only adds days and keeps its reward and last claim. With 30
  // days bought and 5 paid, another 30 make max 60 and count 55.
  if (!All().contains(bought.itemId))
    All()[bought.itemId] = {
        .lastClaim = Days::Today().AddDays(-1), .id = bought.itemId, .reward = Utilities::Split(bought.reward, ",")};
  DailyRewardItem& item = All()[bought.itemId];
  item.max += bought.max;
  item.count += bought.max;
  SaveManager::SaveGame();
}

// Pays, notes the day and forgets what has paid its last one, in one save. Adds to what the player sees coming.
void Pay(const std::string& id, std::vector<RegularData>& gained) {
  const SaveManager::Together together;
  DailyRewardItem& item = All().at(id);
  // Has to be worked out before count and lastClaim change, since it is derived from both.
  const int days = DueDays(item);
  item.count -= days;
  item.lastClaim = outside->now();
  // Read before the entry may be erased, because item refers into the map and is gone after that.
  const std::vector<RegularData> rewards = Utilities::ParseRegular(item.reward);
  if (item.count <= 0) All().erase(id);
  // Missed days are paid as well. Three days after the last claim, with two left, two are paid and
  // the entry goes.
  for (int i = 0; i < days; ++i) {
    Utilities::AddRegular(rewards, false, {}, {.freeCollectionType = "daily_reward"});
    for (const RegularData& reward : rewards) Utilities::Merge(gained, reward);
  }
  SaveManager::SaveGame();
}

void EndClaim(const std::vector<RegularData>& gained) {
  // Pay booked the rewards without showing them, so the merged sum appears once here, even for
  // several packages.
  Utilities::ShowGain(gained);
  SaveManager::SaveGame();
  WrapperClass::LogEvent("Claim DailyReward");
}

}  // namespace

void DailyReward::SubscribeToEventBus() {
  EventBus::Instance().Subscribe<&AddDailyReward>(EventBusType::BUY_MONTHLY_PASS);
  EventBus::Instance().Subscribe<&AddDailyReward>(EventBusType::PURCHASE_DAILY_REWARD_ITEM);
}

std::vector<DailyRewardItem> DailyReward::GetAllActiveDailyReward() {
  std::vector<DailyRewardItem> active;
  for (const auto& [id, item] : All())
    if (item.count > 0) active.push_back(item);
  // Sorted by id, so the order doesn't depend on how the record stores the entries.
  std::ranges::sort(active, {}, &DailyRewardItem::id);
  return active;
}

bool DailyReward::RewardCanClaim(const DailyRewardItem& reward) { return reward.count > 0 && ElapsedDays(reward) > 0; }

bool DailyReward::AnyRewardToClaim() { return std::ranges::any_of(GetAllActiveDailyReward(), RewardCanClaim); }

void DailyReward::ClaimDailyReward(const std::string& id) {
  // An unknown id, or one already claimed today, is ignored without a message.
  if (!All().contains(id) || !RewardCanClaim(All().at(id))) return;
  std::vector<RegularData> gained;
  Pay(id, gained);
  EndClaim(gained);
}

void DailyReward::ClaimAllDailyReward() {
  std::vector<RegularData> gained;
  // The loop runs over copies, so Pay may erase entries from the record on the way.
  for (const DailyRewardItem& item : GetAllActiveDailyReward())
    if (RewardCanClaim(item)) Pay(item.id, gained);
  EndClaim(gained);
}

std::string DailyReward::GetDailyRewardString(const DailyRewardItem& reward) { return Texts(reward, 1); }
std::string DailyReward::GetRewardLeftString(const DailyRewardItem& reward) { return Texts(reward, reward.count); }

std::string DailyReward::GetDayString(const DailyRewardItem& reward) {
  // Counts the due days as if already claimed: of 30 days with 25 left and one due, it reads "6 /
  // 30".
  return std::to_string(reward.max - reward.count + DueDays(reward)) + " / " + std::to_string(reward.max);
}

float DailyReward::ClaimedPart(const DailyRewardItem& reward) {
  // The lower limit of 1 prevents a division by zero for an entry without days.
  return static_cast<float>(reward.max - reward.count) / static_cast<float>(std::max(1, reward.max));
}
float DailyReward::PartWithDue(const DailyRewardItem& reward) {
  // In the same example this gives 6/30, where ClaimedPart gives 5/30; the difference is what a
  // claim would add now.
  return static_cast<float>(reward.max - reward.count + DueDays(reward)) / static_cast<float>(std::max(1, reward.max));
}
