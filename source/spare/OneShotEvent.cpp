/*
 * Counts won levels on Sundays and Mondays and gives the reward with the second one. Init
 * subscribes to the wins and clears an old count on other days. The count lives in the private
 * save, and IsActive turns false once it reaches the goal, so further wins give nothing until it
 * is cleared.
 */
#include "spare/OneShotEvent.h"

#include "events/seasonal/SeasonalManager.h"
#include "foundation/Days.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusData.h"
#include "foundation/EventBusType.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"

namespace {

constexpr int goal = 2, levelRequirement = 800;

bool IsActiveDay() {
  const int today = outside->now().DayOfWeek();
  return today == Sunday || today == Monday;
}

void Give(const char* reward) {
  Utilities::AddRegular(Utilities::ParseRegular(reward), true, {}, {.actionType = "oneshot_reward"});
}

void SetEventProgress(const EventBusData::LevelCompleteData&) {
  if (!OneShotEvent::IsActive()) return;
  const SaveManager::Together together;
  PrivateData& player = SaveManager::privateData();
  ++player.oneShotCount;
  SaveManager::SaveGame();
  // The first win only raises the count to 1. The second makes it 2 and goes on to the reward; a
  // third doesn't get here, because IsActive stops it above.
  if (player.oneShotCount < goal) return;
  Give("250 money");
  if (Season().isActive()) Give("30 coupon");
}

// Who gave up a level meanwhile keeps the count.
void ResetEventProgress() {
  PrivateData& player = SaveManager::privateData();
  if (player.oneShotCount <= 0 || player.oneShotFailed) return;
  player.oneShotCount = 0;
  SaveManager::SaveGame();
}

}  // namespace

void OneShotEvent::Init() {
  EventBus::Instance().Subscribe<&SetEventProgress>(EventBusType::ONE_SHOT_LEVEL_COMPLETE);
  // Both days belong to one round: a win on Sunday still counts on Monday, since the count is
  // cleared only on the other days.
  if (!IsActiveDay()) ResetEventProgress();
}

bool OneShotEvent::IsActive() {
  // The level must be beyond the requirement: 800 is not enough, 801 is.
  return SaveManager::publicData().currentLevelPlayed > levelRequirement && IsActiveDay() &&
         SaveManager::privateData().oneShotCount < goal;
}
