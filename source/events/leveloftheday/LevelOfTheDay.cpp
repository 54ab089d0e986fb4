/*
 * Keeps the state of one level a day: which level it is, what it gives, how many tries were lost
 * and how far the player has climbed through the tiers of prizes. Init is the centre and may be
 * called as often as wanted: it notices a new day, picks the level, asks for missing levels and
 * draws the prizes. Progress lives in the player's saved data, while the level's number and the
 * drawn prizes are worked out anew in each run. PlayLevel marks a try as open, and CompleteLevel
 * or FailLevel closes it.
 */
#include "events/leveloftheday/LevelOfTheDay.h"

#include <algorithm>
#include <utility>

#include "backend/bundles/StoredBundle.h"
#include "board/levels/LevelData.h"
#include "board/levels/LevelDesign.h"
#include "events/EventRewards.h"
#include "events/RemoteEventManager.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/Days.h"
#include "foundation/Outside.h"
#include "foundation/RecordMirror.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Feature.h"

// --- The day

void LevelOfTheDay::Init() {
  const auto& data = RemoteEvents().remoteEventData;
  // Without the server's time or a table of prizes nothing changes. DrawRewards relies on the
  // table not being empty.
  if (!outside->isServerTimeKnown() || !data || data->LOTDRewards.empty()) return;
  DateTime& begun = SaveManager::privateData().levelofthedayStartEventDate;
  if (Days::IsNewSince(begun)) {
    // Whoever won yesterday's keeps the prizes, and may leave out a day.
    const double days = (outside->now() - std::exchange(begun, outside->now())) / (24 * 60 * 60);
    // IsComplete still tells of the old day here, as ResetEvent clears it only afterwards. A
    // winner who returns after 1.5 days keeps the tier, after 2.5 days not; without a win it is
    // lost after more than one day.
    ResetEvent(days > 2 || (days > 1 && !IsComplete()));
  }
  // The day of the month counts from zero: the 1st gives level 0, the 31st level 30.
  currentLevelElement = outside->now().Day() - 1;
  // A shifted day goes round at the end of the list: with 31 levels, 30 shifted by 3 gives 33 % 31
  // = 2.
  if (shift != 0 && leveling.AreReady()) currentLevelElement = (currentLevelElement + shift) % leveling.Count();
  // Init runs every second while the window is open, so the flag limits this to one request per
  // visit home.
  if (!leveling.AreReady() && !std::exchange(hasAskedForLevels, true))
    leveling.Fetch("leveloftheday_level", "leveloftheday_level", {"leveloftheday_level", "leveloftheday_level_hash"});
  // After a win the list stays as it was, and is empty if nothing had been drawn yet in this run.
  if (!IsComplete()) DrawRewards();
}

void LevelOfTheDay::ResetEvent(bool resetReward) {
  PrivateData& player = SaveManager::privateData();
  if (resetReward) player.levelofthedayTierRewards = player.levelOfTheDayConsecutiveWin = 0;
  player.levelofthedayLoseCounter = 0;
  player.levelofthedayComplete = player.levelofthedayHasPlayedGame = false;
  SaveManager::SaveGame();
}

// Once for a day: what the window promised is what the level gives.
void LevelOfTheDay::DrawRewards() {
  const std::vector<std::string>& tiers = RemoteEvents().remoteEventData->LOTDRewards;
  const bool isSeason = Season().isActive();
  // The saved tier may lie beyond a table that has become shorter; then the last tier counts.
  const int tier =
      std::clamp<int>(SaveManager::privateData().levelofthedayTierRewards, 0, static_cast<int>(tiers.size()) - 1);
  // Packs level, tier and season into one number: level 11, tier 2 with a season gives (1100 + 2)
  // * 2 + 1 = 2205. The same number means that the prizes already drawn still hold, so repeated
  // calls don't draw again.
  const int key = (currentLevelElement * 100 + tier) * 2 + isSeason;
  if (std::exchange(rewardsFor, key) == key) return;
  rewardsList = EventRewards::Draw(tiers[static_cast<std::size_t>(tier)], "free_decor_max_25:1");
  if (isSeason) rewardsList.push_back(SeasonalManager::LOTDRewardData());
}

bool LevelOfTheDay::IsAnyEventAvailable() const {
  return RemoteEvents().IsOpen(
      RemoteEvent::LevelOfTheDay, 0,
      outside->isServerTimeKnown() && currentLevelElement < leveling.Count() && !rewardsList.empty());
}

bool LevelOfTheDay::HasUnlocked() const { return SaveManager::publicData().currentLevelPlayed >= LEVEL_TO_UNLOCK; }

double LevelOfTheDay::GetEventTimeLeft() const { return Days::Today().AddDays(1) - outside->now(); }

// --- Its level

bool LevelOfTheDay::IsComplete() const { return SaveManager::privateData().levelofthedayComplete; }

void LevelOfTheDay::PlayLevel() {
  PrivateData& player = SaveManager::privateData();
  // Saved before the level begins, so a try that is broken off by leaving the game can still be
  // counted by GetLevelLoseCount.
  player.levelofthedayHasPlayedGame = true;
  SaveManager::SaveGame();
  WrapperClass::LogEvent("Play Level of The Day", {{"retry", std::to_string(player.levelofthedayLoseCounter)}}, true);
}

// The prizes and their mark are saved together.
void LevelOfTheDay::CompleteLevel() {
  const SaveManager::Together together;
  PrivateData& player = SaveManager::privateData();
  Utilities::AddRegular(rewardsList, false, {}, {.freeCollectionType = "lotd_reward"});
  player.levelofthedayComplete = true;
  RecordMirror::NoteDeed(RecordMirror::Deed::Work);
  player.levelofthedayHasPlayedGame = false;
  ++player.levelOfTheDayConsecutiveWin;
  const auto& data = RemoteEvents().remoteEventData;
  // Without the table the tier stays where it is. With five tiers it climbs up to 4 and remains
  // there.
  const int last = data ? static_cast<int>(data->LOTDRewards.size()) - 1 : player.levelofthedayTierRewards;
  player.levelofthedayTierRewards = std::min(player.levelofthedayTierRewards + 1, std::max(last, 0));
  SaveManager::SaveGame();
  WrapperClass::LogEvent("Complete Level of The Day", {{"retry", std::to_string(player.levelofthedayLoseCounter)},
                                                       {"streak", std::to_string(player.levelOfTheDayConsecutiveWin)}});
  const auto isCoupon = [](const RegularData& reward) { return reward.type == RegularType::SeasonalCurrency; };
  if (std::ranges::any_of(rewardsList, isCoupon)) WrapperClass::LogEvent("earn_coupon_LOTD");
}

void LevelOfTheDay::FailLevel() {
  PrivateData& player = SaveManager::privateData();
  ++player.levelofthedayLoseCounter;
  player.levelofthedayHasPlayedGame = false;
  SaveManager::SaveGame();
}

int LevelOfTheDay::GetLevelLoseCount() {
  PrivateData& player = SaveManager::privateData();
  // Reading the count can change it: an open try becomes a lost one here. FailLevel clears the
  // mark, so a second call doesn't count it twice.
  if (player.levelofthedayHasPlayedGame && !IsComplete()) FailLevel();
  return player.levelofthedayLoseCounter;
}

void LevelOfTheDay::GiveTries(int count) {
  int& lost = SaveManager::privateData().levelofthedayLoseCounter;
  // Lowers the losses but never raises them: with 3 lost, one new try leaves 2. If midnight has
  // already set them to 0, they stay 0.
  lost = std::min(lost, TRIES - count);
  SaveManager::SaveGame();
}

void LevelOfTheDay::Shift(int days) {
  const int count = std::max(leveling.Count(), 1);
  // Adding the count keeps the remainder from going negative: one day back from 0 with 30 levels
  // gives 29.
  shift = (shift + days + count) % count;
  ResetEvent(days > 0);
  Init();
}

void LevelOfTheDay::OnHomeVisit() {
  // Cleared before Init, which can then ask once more for levels that are still missing.
  hasAskedForLevels = false;
  Init();
}

static void OnLevelOfTheDayWon() {
  // This is called for every kind of level, so the type decides whether the win belongs here.
  if (LevelData::Instance()->CurrentLevelType == BuildConfig::LevelType::LevelOfTheDay)
    LevelOfTheDay::Instance().CompleteLevel();
}

// When the saved record is replaced, its day and tier may differ from those in use, so Init runs
// again.
static const Feature levelOfTheDayFeature("level of the day",
                                          {.onHomeVisit = [] { LevelOfTheDay::Instance().OnHomeVisit(); },
                                           .onRecordReplaced = [] { LevelOfTheDay::Instance().Init(); },
                                           .onLevelWon = &OnLevelOfTheDayWon});
