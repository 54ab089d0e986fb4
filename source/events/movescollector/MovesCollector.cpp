/*
 * Keeps the basket's count, end date and claim marks in the private record, and pays the rewards
 * of its targets. Targets and rewards are read anew from the remote data at each call, so the
 * saved marks go by index. CheckResetCondition begins a new basket and sizes the marks, so it has
 * to run before moves are added or a target is claimed. A win adds moves, the window claims what
 * they reach, and PayLeft pays the rest once the end date has passed. The hooks at the end tie
 * this to home visits, new fields, wins and replaced records.
 */
#include "events/movescollector/MovesCollector.h"

#include <algorithm>

#include "board/SessionInfo.h"
#include "engine/Fields.h"
#include "events/LatePrizes.h"
#include "events/RemoteEventManager.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/DataTexts.h"
#include "foundation/Days.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/Feature.h"
#include "vaza/decoration/DecorManager.h"

namespace {

// Each two rooms that are complete add to it.
void AddBonus(RegularData& reward) {
  constexpr int rooms = 2, coins = 50, gems = 1;
  // Whole pairs count: 5 complete rooms make 2 steps, so a money reward grows by 100 and a gem
  // reward by 2.
  const int steps = FurnitureRules().GetRoomCompleteCount("Regular") / rooms;
  if (reward.type != RegularType::Money && reward.type != RegularType::Gem) return;
  reward.amount += steps * (reward.type == RegularType::Money ? coins : gems);
  reward.amountString = std::to_string(reward.amount);
}

// What can't be read is left out.
std::vector<int> TargetMoves() {
  const auto& data = RemoteEvents().remoteEventData;
  std::vector<int> targets;
  for (const std::string& text : Utilities::Split(data ? data->MCTarget : "", "|"))
    if (std::int64_t moves = 0; types::ReadNumber(text, moves)) targets.push_back(static_cast<int>(moves));
  return targets;
}

Utilities::RewardTags TagsOf(std::size_t target) {
  return {.freeCollectionType = "claim_movecollector" + std::to_string(target)};
}

void NoteClaim(std::size_t target) {
  // at() throws for an index beyond the list, so CheckResetCondition must have sized it before.
  SaveManager::privateData().movesCollectorClaimList.at(target) = true;
  SaveManager::SaveGame();
  WrapperClass::LogEvent("claim_move_collector");
}

}  // namespace

// --- When

DateTime MovesCollector::GetEndDate() { return Days::Today().AddDays(1); }

bool MovesCollector::IsAnyEventAvailable() const {
  return RemoteEvents().IsOpen(RemoteEvent::MovesCollector, 0,
                               outside->now().DayOfWeek() == Friday && LastTarget() > 0);
}

bool MovesCollector::IsOpen() const {
  return IsAnyEventAvailable() && SaveManager::publicData().currentLevelPlayed >= UNLOCK_LEVEL;
}

// Reads the raw count, as currentMovesCount() gives 0 once the date has passed. Each paid target
// is marked, so a second call finds nothing to pay.
void MovesCollector::PayLeft() {
  const PrivateData& player = SaveManager::privateData();
  if (player.movesCollectorResetDate.IsUnset() || player.movesCollectorResetDate > outside->now()) return;
  const SaveManager::Together together;
  // The reset date is the midnight after the event day, so one day back asks for the season of the
  // event day itself.
  const std::vector<Target> targets = TargetsOf(player.movesCollectorResetDate.AddDays(-1));
  for (std::size_t i = 0; i < std::min(targets.size(), player.movesCollectorClaimList.size()); ++i) {
    if (player.movesCollectorCurrentMovesCount < targets[i].moves || IsClaimed(i)) continue;
    LatePrizes::Pay(targets[i].rewards, TagsOf(i));
    NoteClaim(i);
  }
}

// While the event is unavailable nothing is touched: the old count and marks stay for PayLeft.
void MovesCollector::CheckResetCondition() {
  if (!IsAnyEventAvailable()) return;
  PrivateData& player = SaveManager::privateData();
  auto& claims = player.movesCollectorClaimList;
  const std::size_t count = Targets().size();
  DateTime& reset = player.movesCollectorResetDate;
  if (reset > outside->now() && claims.size() >= count) return;
  if (reset <= outside->now()) {
    // Has to come first, since the count and marks it pays by are cleared right after.
    PayLeft();
    if (!reset.IsUnset()) player.movesCollectorCurrentMovesCount = 0;
    claims.clear();
    movesLeft = 0;
    reset = GetEndDate();
  }
  // Targets added during the day get unclaimed marks, and the marks already there keep their
  // values.
  claims.resize(count);
  SaveManager::SaveGame();
}

// --- Targets

std::vector<MovesCollector::Target> MovesCollector::Targets() const { return TargetsOf(outside->now()); }

std::vector<MovesCollector::Target> MovesCollector::TargetsOf(DateTime day) const {
  std::vector<Target> targets;
  for (const int moves : TargetMoves()) targets.push_back({moves});
  if (targets.empty()) return targets;
  const std::vector<std::string> rewards = Utilities::Split(RemoteEvents().remoteEventData->MCReward, "|");
  // A target without a reward text keeps an empty list, and surplus texts are ignored.
  for (std::size_t i = 0; i < std::min(targets.size(), rewards.size()); ++i) {
    targets[i].rewards = Utilities::ParseRegular(rewards[i]);
    for (RegularData& reward : targets[i].rewards) AddBonus(reward);
  }
  if (!Season().WasActive(day) || targets.size() < 2) return targets;
  // The last but one target gets the coupons once, the last one twice. With 5 targets the indexes
  // are 5 - 3 + 1 = 3 and 5 - 3 + 2 = 4; with 2 the unsigned sum wraps around to 0 and 1.
  for (const int times : {1, 2}) {
    RegularData coupons = SeasonalManager::movesCollectorRewardData();
    coupons.amount *= times;
    coupons.amountString = std::to_string(coupons.amount);
    targets[targets.size() - 3 + static_cast<std::size_t>(times)].rewards.push_back(coupons);
  }
  return targets;
}

// Takes the last in the list's order, not the largest, so the remote list has to ascend.
int MovesCollector::LastTarget() const {
  const std::vector<int> targets = TargetMoves();
  return targets.empty() ? 0 : targets.back();
}

int MovesCollector::currentMovesCount() const {
  PrivateData& player = SaveManager::privateData();
  return player.movesCollectorResetDate > outside->now() ? player.movesCollectorCurrentMovesCount : 0;
}

bool MovesCollector::IsClaimed(std::size_t target) const {
  const std::vector<bool>& claims = SaveManager::privateData().movesCollectorClaimList;
  return target < claims.size() && claims[target];
}
// The mark of the last target decides. Without targets 0 - 1 wraps to the largest index, for which
// IsClaimed gives false.
bool MovesCollector::IsAllClaimed() const { return IsClaimed(Targets().size() - 1); }

bool MovesCollector::ShouldShowWindow() const {
  const std::vector<Target> targets = Targets();
  for (std::size_t i = 0; i < targets.size(); ++i)
    if (IsOpen() && currentMovesCount() >= targets[i].moves && !IsClaimed(i)) return true;
  return false;
}

// --- The basket

void MovesCollector::AddMovesCount(int moves) {
  CheckResetCondition();
  int& count = SaveManager::privateData().movesCollectorCurrentMovesCount;
  // The basket is full at the last target: 45 moves and 10 more with a last target of 50 give 50,
  // a gain of 5.
  const int before = std::exchange(count, std::min(count + moves, LastTarget()));
  // After midnight the moves still count, but the button gets nothing to animate.
  movesLeft = IsOpen() ? count - before : 0;
  SaveManager::SaveGame();
}

// The rewards and their mark are saved together.
void MovesCollector::Claim(std::size_t target, const std::vector<RegularData>& rewards) {
  if (IsClaimed(target)) return;
  const SaveManager::Together together;
  Utilities::AddRegular(rewards, true, {}, TagsOf(target));
  NoteClaim(target);
}

// --- Moments

namespace {

MovesCollector& Collector() { return MovesCollector::Instance(); }

// Its last targets bring the season's coupons, so the cloud's word on the season is awaited, until the next Friday.
Routine<> PayLeft() {
  co_await Until([] { return RemoteEvents().remoteEventData && !Season().IsAwaited(); });
  Collector().PayLeft();
}

// On an event day the check itself pays an ended basket, and the routine then finds a date in the
// future. On other days the routine does the paying.
void OnHomeVisit() {
  static RunState<RunningRoutine> payment;
  Collector().CheckResetCondition();
  // A further visit replaces the waiting routine instead of adding another.
  payment->Stop();
  *payment = Core::Instance()->StartRoutine(PayLeft());
}

RunState<bool> hasLevelBegunOnFriday;
void OnFieldMade() {
  Collector().CheckResetCondition();
  *hasLevelBegunOnFriday = Collector().IsOpen();
}

// Who reaches its level by this win takes part from the next one on. Moves that midnight overtook count, too: home then
// pays what they reach.
void OnWin() {
  Collector().CheckResetCondition();
  // A level begun at 23:58 on Friday and won at 00:02 finds IsOpen() false but the flag set. Its
  // moves go to the old basket, which the check above has left alone.
  if ((Collector().IsOpen() || *hasLevelBegunOnFriday) && !Collector().IsAllClaimed())
    Collector().AddMovesCount(SessionInfo::current->moveLeftBeforeBonus);
}

// A replaced record brings its own date and marks, so they are checked again.
const Feature movesCollectorFeature("moves collector", {.onHomeVisit = &OnHomeVisit,
                                                        .onRecordReplaced = [] { Collector().CheckResetCondition(); },
                                                        .beforeWinCounts = &OnWin,
                                                        .onFieldMade = &OnFieldMade});

}  // namespace
