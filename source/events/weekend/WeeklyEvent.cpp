/*
 * Runs the weekend trail: its dates, levels, position and chests. An Event is built from the
 * remote settings and the clock, while position, losses, tokens and claimed chests live in the
 * player's record; resetDate ties the two together. Init comes first, as it chooses the Event, has
 * its levels loaded and fits the record to it. From then on a won level moves the position up, a
 * last token spent without a win drops it to a checkpoint at the next visit home, and an unclaimed
 * chest is due while the position equals its target.
 */
#include "events/weekend/WeeklyEvent.h"

#include <algorithm>
#include <iterator>

#include "backend/bundles/StoredBundle.h"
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
#include "foundation/RecordMirror.h"
#include "foundation/SaveManager.h"
#include "foundation/kit/Collections.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "shell/Feature.h"

namespace {

// Sets of levels take turns: another one each week.
int SetOf(DateTime start) {
  constexpr std::int64_t hoursAWeek = 7 * 24, sets = 5;
  const std::int64_t hours = start.UnixMilliseconds() / 1000 / 3600;
  // Weeks since 1970, rounded up, modulo 5. 24 hours give (24 + 167) / 168 = 1, thus set 2; a week
  // later 192 hours give 359 / 168 = 2, thus set 3.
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
  if (event && (now >= event->endDate || now < event->countdownDate) && !event->HasLeftChest()) event.reset();
  if (!event) Begin();
  // A left chest is judged by the old position and claims, which SyncProgress would replace, so
  // nothing more happens until it's taken.
  if (!event || event->HasLeftChest()) return;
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

void WeeklyEvent::Begin() {
  const auto& data = RemoteEvents().remoteEventData;
  if (!data || data->WERewards.empty()) return;
  const auto endingOn = [&data](DateTime monday) {
    const DateTime friday = monday.AddDays(-3);
    return Event{.countdownDate = friday.AddDays(-1),
                 .startDate = friday,
                 .endDate = monday,
                 .rewards = data->WERewards,
                 .CurrentLevelSet = SetOf(friday)};
  };
  const auto& last = SaveManager::privateData().weeklyEventProgress;
  if (last && !last->resetDate.IsUnset()) event = endingOn(last->resetDate);
  if (event && event->HasLeftChest()) return;
  const DateTime today = outside->now().Date();
  // With Sunday as 0, a Thursday gives 7 - (4 + 6) % 7 = 4 days to Monday and a Sunday 1; a Monday
  // gives 7, the next one. From Monday to Wednesday the countdown hasn't begun, so no event
  // remains.
  event = endingOn(today.AddDays(7 - (static_cast<int>(today.DayOfWeek()) + 6) % 7));
  if (today < event->countdownDate) event.reset();
  hasAskedForLevels = false;
}

void WeeklyEvent::HoldToday(int levelSet) {
  const auto& data = RemoteEvents().remoteEventData;
  if (!data) return;
  const DateTime today = outside->now().Date();
  // A levelSet of 0 or less takes the week's own set.
  event = Event{.countdownDate = today,
                .startDate = today,
                .endDate = today.AddDays(1),
                .rewards = data->WERewards,
                .CurrentLevelSet = levelSet > 0 ? levelSet : SetOf(today)};
  hasAskedForLevels = false;
  Init();
}

// Lists of an older game, or of other settings, may be too short.
void WeeklyEvent::SyncProgress() const {
  auto& progress = SaveManager::privateData().weeklyEventProgress;
  std::vector<int>& losses = SaveManager::playerData().weeklyEventFailCount;
  // A date that has passed means another weekend: position, claims and losses start over with full
  // tokens.
  const bool isNew = !progress || (!progress->resetDate.IsUnset() && progress->resetDate <= outside->now());
  if (isNew) {
    progress = WeeklyEventProgress{.currentBypass = EventBypass::MaxBypass, .lastTimeCharged = outside->now()};
    losses.clear();
  }
  // Lists only grow: before the levels have come Count may be 0, and the losses noted so far must
  // survive that.
  losses.resize(std::max<std::size_t>(losses.size(), event->leveling.Count()));
  progress->rewardClaimed.resize(std::max(progress->rewardClaimed.size(), event->rewards.size()));
  // A record without a date keeps its progress and just gets one.
  if (!isNew && !progress->resetDate.IsUnset()) return;
  progress->resetDate = event->endDate;
  SaveManager::SaveGame();
}

// Throws std::bad_optional_access without a record, so check for one where Init may not have made
// it.
WeeklyEventProgress& WeeklyEvent::Progress() { return SaveManager::privateData().weeklyEventProgress.value(); }

// --- Where it stands

// Also its announcement shows the whole trail, so that waits for the levels, too.
EventStatus WeeklyEvent::Event::Status() const {
  const DateTime now = outside->now();
  // Tested before the levels, which a left chest doesn't need: HasLeftChest relies on Expired.
  if (now >= endDate) return EventStatus::Expired;
  if (!leveling.AreReady()) return EventStatus::NotReady;
  return now < startDate ? EventStatus::Countdown : EventStatus::OnProgress;
}

double WeeklyEvent::Event::GetEventTimeLeft() const { return endDate - outside->now(); }
double WeeklyEvent::Event::GetCountdownTimeLeft() const { return startDate - outside->now(); }

bool WeeklyEvent::isAnyEventAvailable() const {
  const bool isItsTime =
      event && (event->Status() == EventStatus::OnProgress || event->Status() == EventStatus::Countdown);
  return RemoteEvents().GateOf(RemoteEvent::WeeklyEvent, 0, isItsTime) == EventGate::Open;
}

bool WeeklyEvent::ShouldShowWindow() const {
  // A countdown counts as available but doesn't open the window. While this is false, EventBypass
  // keeps gifts for later.
  return isAnyEventAvailable() && SaveManager::publicData().currentLevelPlayed >= LEVEL_TO_UNLOCK &&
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
  RecordMirror::NoteDeed(RecordMirror::Deed::Work);
  // level is the one just won, currentLevel already the next.
  const int level = Progress().currentLevel++;
  int& losses = SaveManager::playerData().weeklyEventFailCount.at(static_cast<std::size_t>(level));
  // Taken before losses becomes 8, so the event tells the real number.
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
  // The flag is cleared as it's read, so a spent last token costs one fallback at most. A win
  // before the visit has cleared it through RechargeBypass.
  if (!event || !std::exchange(Progress().lastByPassOnHold, false)) return;
  const int before = std::exchange(Progress().currentLevel, event->CurrentCheckPoint());
  SaveManager::SaveGame();
  // Falling from 7 to a checkpoint at 5 would report number 6, counted from 1, and a change of -2.
  ReportRank(Progress().currentLevel, Progress().currentLevel - before);
}

// --- Chests

const WeeklyReward* WeeklyEvent::Event::GetNextReward() const {
  const std::vector<bool>& claimed = Progress().rewardClaimed;
  // Takes the first match, so rewards must be sorted by rising target. At position 6 a chest for 5
  // is passed over even if unclaimed, and a missing entry in claimed counts as unclaimed.
  for (std::size_t i = 0; i < rewards.size(); ++i)
    if (rewards[i].target >= CurrentLevel() && !(i < claimed.size() && claimed[i])) return &rewards[i];
  return nullptr;
}

bool WeeklyEvent::Event::IsChestDue() const {
  const WeeklyReward* next = GetNextReward();
  return next && next->target == CurrentLevel();
}

bool WeeklyEvent::Event::HasLeftChest() const {
  const auto& progress = SaveManager::privateData().weeklyEventProgress;
  // The dates must match, or another weekend's position would be held against these targets;
  // progress is tested before IsChestDue, which needs it.
  return Status() == EventStatus::Expired && progress && progress->resetDate == endDate && IsChestDue();
}

std::vector<RegularData> WeeklyEvent::GetRewardsData(const WeeklyReward& tier) const {
  const auto hasCoins = [](const WeeklyReward& reward) {
    return reward.rewardString.find("money") != std::string::npos;
  };
  const auto first = std::ranges::find_if(event->rewards, hasCoins);
  // Compares addresses, not contents: tier must be an element of event->rewards, as a copy would
  // miss the extra prize.
  const bool isFurnished = first != event->rewards.end() && &*first == &tier;
  return EventRewards::Draw(tier.rewardString, isFurnished ? "free_decor_max_100:1" : "");
}

void WeeklyEvent::ClaimReward(bool containSeasonalCoupon) {
  // Finds the tier anew as the next reward, so it must be called once for a due chest, before the
  // position moves on.
  const auto tier = static_cast<std::size_t>(event->GetNextReward() - event->rewards.data());
  std::vector<bool>& claimed = Progress().rewardClaimed;
  claimed.resize(std::max(claimed.size(), tier + 1));
  claimed[tier] = true;
  SaveManager::SaveGame();
  const std::string number = std::to_string(tier);
  if (tier == 2) WrapperClass::LogEvent("Complete WeeklyEvent");
  if (containSeasonalCoupon) WrapperClass::LogEvent("earn_coupon_WE", {{"tier", number}});
  WrapperClass::LogEvent("Claim WeeklyEvent Reward", {{"No", number}});
}

// --- Visits home

// A deal counts as soon as it is given, also when that comes late.
static void CountDeals() {
  static RunState<bool> isCounting;
  IAPManager* purchases = &Purchases();
  // One listener a run; another with each visit would count a deal several times.
  if (std::exchange(*isCounting, true)) return;
  purchases->purchaseGiven.Add(purchases, [](const ShopDataRow& row) {
    if (row.Id != WeeklyEvent::DEAL || !SaveManager::privateData().weeklyEventProgress) return;
    ++WeeklyEvent::Progress().iapPurchaseCount;
    SaveManager::SaveGame();
    WrapperClass::LogEvent("buy_weekend_deal", {{"Id", row.Id}});
  });
}

void WeeklyEvent::OnHomeVisit() {
  hasAskedForLevels = false;
  Init();
  // Comes before EventBypass::Begin, where a refill would clear lastByPassOnHold and the fallback
  // would be lost.
  CheckForResetLevel();
  EventBypass::Instance().Begin();
  CountDeals();
}

static void OnWeekendLevelWon() {
  if (LevelData::Instance()->CurrentLevelType == BuildConfig::LevelType::WeeklyEvent)
    WeeklyEvent::Instance().CompleteLevel(SessionInfo::current->moveLeftBeforeBonus);
}

// A replaced record may belong to another weekend or have no progress yet, so Init fits it to the
// event at once.
static const Feature weekendFeature("weekend", {.onHomeVisit = [] { WeeklyEvent::Instance().OnHomeVisit(); },
                                                .onRecordReplaced = [] { WeeklyEvent::Instance().Init(); },
                                                .onLevelWon = &OnWeekendLevelWon});
