#include "events/weekend/WeeklyEvent.h"

#include <algorithm>
#include <iterator>

#include "backend/bundles/StoredBundle.h"
#include "backend/cloud/BackendManager.h"
#include "board/SessionInfo.h"
#include "board/levels/LevelData.h"
#include "board/levels/LevelDesign.h"
#include "economy/shop/IAPManager.h"
#include "economy/shop/ShopDataRow.h"
#include "engine/Files.h"
#include "events/EventRewards.h"
#include "events/RemoteEventManager.h"
#include "events/weekend/EventBypass.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusData.h"
#include "foundation/EventBusType.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "foundation/kit/Collections.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/Feature.h"

namespace {

// Sets of levels take turns: another one each week.
int SetOf(DateTime start) {
  constexpr std::int64_t hoursAWeek = 7 * 24, sets = 5;
  const std::int64_t hours = start.UnixMilliseconds() / 1000 / 3600;
  return static_cast<int>((hours + hoursAWeek - 1) / hoursAWeek % sets) + 1;
}

void ReportRank(int level, int change) {
  LoyaltyFunctions::TrackAction("RANK_CHANGED", {{"name", "weekend_overhaul"},
                                                 {"number", std::to_string(level + 1)},
                                                 {"coins", "0"},
                                                 {"change", std::to_string(change)}});
}

}  // namespace

// --- The weekend

void WeeklyEvent::Init() {
  const DateTime now = outside->now();
  if (event && (now >= event->endDate || now < event->countdownDate)) event.reset();
  if (!event) Begin(now.Date().AddDays(-((static_cast<int>(now.DayOfWeek()) + 6) % 7)));
  if (!event) return;
  if (!event->leveling.AreReady() && !std::exchange(hasAskedForLevels, true)) {
    const std::string set = std::to_string(event->CurrentLevelSet);
    if (outside->isServerTimeKnown())
      event->leveling.Fetch("weeklyevent_level_" + set, "eventlevel_" + set,
                            {"weeklyevent_level", "weeklyevent_level_hash"});
    else
      event->leveling.Read(Files::Read(Files::Assets() + "/events/EventLevel.xml").value_or(""));
  }
  SyncProgress();
}

void WeeklyEvent::Begin(DateTime monday) {
  const auto& data = Core::Instance()->remoteEventManager->remoteEventData;
  const DateTime thursday = monday.AddDays(3), friday = monday.AddDays(4);
  if (!data || data->WERewards.empty() || outside->now() < thursday) return;
  event = {.countdownDate = thursday,
           .startDate = friday,
           .endDate = monday.AddDays(7),
           .rewards = data->WERewards,
           .CurrentLevelSet = SetOf(friday)};
  hasAskedForLevels = false;
}

// Lists of an older game, or of other settings, may be too short.
void WeeklyEvent::SyncProgress() const {
  auto& progress = SaveManager::playerData().privateData.weeklyEventProgress;
  std::vector<int>& losses = SaveManager::playerData().weeklyEventFailCount;
  const bool isNew = !progress || (!progress->resetDate.IsUnset() && progress->resetDate <= outside->now());
  if (isNew) {
    progress = WeeklyEventProgress{.currentBypass = EventBypass::MaxBypass, .lastTimeCharged = outside->now()};
    losses.clear();
  }
  losses.resize(std::max<std::size_t>(losses.size(), event->leveling.Count()));
  progress->rewardClaimed.resize(std::max(progress->rewardClaimed.size(), event->rewards.size()));
  if (!isNew && !progress->resetDate.IsUnset()) return;
  progress->resetDate = event->endDate;
  StoreProgress();
}

WeeklyEventProgress& WeeklyEvent::Progress() {
  return SaveManager::playerData().privateData.weeklyEventProgress.value();
}

void WeeklyEvent::StoreProgress() {
  SaveManager::SaveGame();
  BackendManager::UpdatePlayerDataRaw({&SaveManager::playerData().privateData.weeklyEventProgress});
}

// --- Where it stands

// Also its announcement shows the whole trail, so that waits for the levels, too.
EventStatus WeeklyEvent::Event::Status() const {
  const DateTime now = outside->now();
  if (now >= endDate) return EventStatus::Expired;
  if (!leveling.AreReady()) return EventStatus::NotReady;
  return now < startDate ? EventStatus::Countdown : EventStatus::OnProgress;
}

double WeeklyEvent::Event::GetEventTimeLeft() const { return endDate - outside->now(); }
double WeeklyEvent::Event::GetCountdownTimeLeft() const { return startDate - outside->now(); }

bool WeeklyEvent::isAnyEventAvailable() const {
  const bool isItsTime =
      event && (event->Status() == EventStatus::OnProgress || event->Status() == EventStatus::Countdown);
  return Core::Instance()->remoteEventManager->GateOf(RemoteEvent::WeeklyEvent, 0, isItsTime) == EventGate::Open;
}

bool WeeklyEvent::ShouldShowWindow() const {
  return isAnyEventAvailable() && SaveManager::playerData().publicData.currentLevelPlayed >= LEVEL_TO_UNLOCK &&
         event->Status() == EventStatus::OnProgress && !event->IsComplete();
}

// --- The trail

int WeeklyEvent::Event::CurrentLevel() const { return Progress().currentLevel; }
bool WeeklyEvent::Event::IsComplete() const { return CurrentLevel() >= leveling.Count(); }

int WeeklyEvent::Event::CurrentCheckPoint() const {
  const int level = CurrentLevel();
  return level >= SECOND_CHECKPOINT ? SECOND_CHECKPOINT : level >= FIRST_CHECKPOINT ? FIRST_CHECKPOINT : 0;
}

// A level that was won before is no longer helped as much as one that was lost that often.
void WeeklyEvent::CompleteLevel(int movesLeft) {
  constexpr int lossesAfterWin = 8;
  const SaveManager::Together together;
  const int level = Progress().currentLevel++;
  int& losses = SaveManager::playerData().weeklyEventFailCount.at(static_cast<std::size_t>(level));
  const EventBusData::LevelCompleteData data{
      .af_level = level, .fail_count = losses, .level_set = event ? event->CurrentLevelSet : 0, .move_left = movesLeft};
  losses = lossesAfterWin;
  EventBypass::Instance().RechargeBypass(1);
  ReportRank(level, 1);
  EventBus::Instance().TriggerEvent(EventBusType::WEEKEND_LEVEL_COMPLETE, data);
}

void WeeklyEvent::FailLevel() {
  std::vector<int>& losses = SaveManager::playerData().weeklyEventFailCount;
  const auto level = static_cast<std::size_t>(Progress().currentLevel);
  if (level < losses.size()) ++losses[level];
  SaveManager::SaveGame();
}

void WeeklyEvent::CheckForResetLevel() {
  if (!event || !std::exchange(Progress().lastByPassOnHold, false)) return;
  const int before = std::exchange(Progress().currentLevel, event->CurrentCheckPoint());
  StoreProgress();
  ReportRank(Progress().currentLevel, Progress().currentLevel - before);
}

// --- Chests

const WeeklyReward* WeeklyEvent::Event::GetNextReward() const {
  const std::vector<bool>& claimed = Progress().rewardClaimed;
  for (std::size_t i = 0; i < rewards.size(); ++i)
    if (rewards[i].target >= CurrentLevel() && !claimed.at(i)) return &rewards[i];
  return nullptr;
}

bool WeeklyEvent::Event::IsChestDue() const {
  const WeeklyReward* next = GetNextReward();
  return next && next->target == CurrentLevel();
}

std::vector<RegularData> WeeklyEvent::GetRewardsData(const WeeklyReward& tier) const {
  const auto hasCoins = [](const WeeklyReward& reward) {
    return reward.rewardString.find("money") != std::string::npos;
  };
  const auto first = std::ranges::find_if(event->rewards, hasCoins);
  const bool isFurnished = first != event->rewards.end() && &*first == &tier;
  return EventRewards::Draw(tier.rewardString, isFurnished ? "free_decor_max_100:1" : "");
}

void WeeklyEvent::ClaimReward(bool containSeasonalCoupon) {
  if (!event) return;  // it ended while the chest stood open
  const auto tier = static_cast<std::size_t>(event->GetNextReward() - event->rewards.data());
  Progress().rewardClaimed.at(tier) = true;
  StoreProgress();
  const std::string number = std::to_string(tier);
  if (tier == 2) WrapperClass::LogEvent("Complete WeeklyEvent");
  if (containSeasonalCoupon) WrapperClass::LogEvent("earn_coupon_WE", {{"tier", number}});
  WrapperClass::LogEvent("Claim WeeklyEvent Reward", {{"No", number}});
}

// --- Visits home

// A deal counts as soon as it is given, also when that comes late.
static void CountDeals() {
  static RunState<bool> isCounting;
  IAPManager* purchases = Core::Instance()->iapManager;
  if (std::exchange(*isCounting, true)) return;
  purchases->purchaseGiven.Add(purchases, [](const ShopDataRow& row) {
    if (row.Id != WeeklyEvent::DEAL || !SaveManager::playerData().privateData.weeklyEventProgress) return;
    ++WeeklyEvent::Progress().iapPurchaseCount;
    WeeklyEvent::StoreProgress();
    WrapperClass::LogEvent("buy_weekend_deal", {{"Id", row.Id}});
  });
}

void WeeklyEvent::OnHomeVisit() {
  hasAskedForLevels = false;
  Init();
  CheckForResetLevel();
  EventBypass::Instance().Begin();
  CountDeals();
}

static void OnWeekendLevelWon() {
  if (LevelData::Instance()->CurrentLevelType == BuildConfig::LevelType::WeeklyEvent)
    WeeklyEvent::Instance().CompleteLevel(SessionInfo::current->moveLeftBeforeBonus);
}

static const Feature weekendFeature("weekend", {.onHomeVisit = [] { WeeklyEvent::Instance().OnHomeVisit(); },
                                                .onRecordReplaced = [] { WeeklyEvent::Instance().Init(); },
                                                .onLevelWon = &OnWeekendLevelWon});
