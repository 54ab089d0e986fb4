// How won levels earn points in tournaments.

#include <algorithm>

#include "backend/cloud/BackendManager.h"
#include "board/GameStatus.h"
#include "board/levels/LevelData.h"
#include "engine/Fields.h"
#include "engine/Log.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Feature.h"
#include "social/tournaments/TournamentManager.h"
#include "vaza/decoration/DecorManager.h"
#include "vaza/rooms/ClientRoomData.h"

namespace {

// --- The statistics of the last levels; the one that was won is the last
using Levels = std::vector<GameStatus::Counts>;

// The counts are copied, so a level that is kept for later counting doesn't change when more
// levels are played.
Levels LevelsOfRun() {
  const GameStatus& statistics = GameStatus::Instance();
  Levels played;
  for (int i = 0; i < statistics.SessionCount(); ++i) played.push_back(statistics.GetSessionStatus(i));
  return played;
}

// None when the run hasn't seen as many.
const GameStatus::Counts* LevelBefore(const Levels& played, int levels) {
  // Zero is the last level. With three levels played, 2 gives index 0, and 3 gives -1, which means
  // none.
  const int index = static_cast<int>(played.size()) - 1 - levels;
  return index < 0 ? nullptr : &played[static_cast<std::size_t>(index)];
}

// An operator that isn't known is logged and fails, so its target earns nothing.
bool Compare(int count, const std::string& comparison, int value) {
  if (comparison == ">") return count > value;
  if (comparison == "<") return count < value;
  if (comparison == ">=") return count >= value;
  if (comparison == "<=") return count <= value;
  if (comparison == "!=") return count != value;
  if (comparison == "==") return count == value;
  Log::Error("Operator not listed");
  return false;
}

// The test has to hold in the last level and in as many before it as `consecutive` says: with 2,
// three levels are looked at. A run that is too short fails, and so does a condition that can't be
// read.
bool IsConditionMet(const Levels& played, const TournamentGameCondition& condition) {
  const auto test = condition.Read();
  for (int before = 0; test && before <= condition.consecutive; ++before) {
    const GameStatus::Counts* level = LevelBefore(played, before);
    if (!level || !Compare((*level)[test->status], test->comparison, test->value)) return false;
  }
  return test.has_value();
}

int GetGainedProgress(const Levels& played, const TournamentTarget& target) {
  std::int64_t fixed = 0;
  // The gain is either one of two words or a fixed number as text. Text that is no number earns 0.
  if (target.progressGain != "value" && target.progressGain != "target")
    return types::ReadNumber(target.progressGain, fixed) ? static_cast<int>(fixed) : 0;
  if (target.conditions.empty()) return 0;
  const TournamentGameCondition& condition = target.conditions.front();
  // Neither the test nor the levels are checked again below. PointsOf calls this only after the
  // conditions were met, which proves that they are there.
  const auto test = condition.Read();
  if (target.progressGain == "target") return test->value * condition.consecutive;
  int sum = 0;
  // Adds up the same levels that were tested: counts of 4, 6 and 5 with `consecutive` 2 give 15.
  for (int before = 0; before <= condition.consecutive; ++before) sum += (*LevelBefore(played, before))[test->status];
  return sum;
}

// The best of the targets that were met.
int PointsOf(const Levels& played, const std::vector<TournamentTarget>& targets) {
  const auto isMet = [&played](const auto& condition) { return IsConditionMet(played, condition); };
  // Targets don't add up: when those worth 5 and 8 are both met, the level earns 8. A target
  // without conditions counts as met, and then only a fixed gain brings something.
  int points = 0;
  for (const TournamentTarget& target : targets)
    if (std::ranges::all_of(target.conditions, isMet)) points = std::max(points, GetGainedProgress(played, target));
  return points;
}

}  // namespace

int TournamentManager::GetCurrentBonusPointPercentage() const {
  constexpr int firstRoom = 2, ofFirst = 10, ofOthers = 5, ofAllLevels = 10;
  const std::vector<bool>& unlocked = SaveManager::publicData().roomUnlocked;
  int percent = 0;
  for (const ClientRoomDataRow& row : ClientRoomData::Instance().AllRows()) {
    if (row.RoomType != RoomType::REGULAR) continue;
    const auto room = static_cast<std::size_t>(row.RoomIdx);
    // The first regular room that is still locked ends the search, so the order of the rows
    // matters. An index beyond the saved list counts as locked.
    if (room >= unlocked.size() || !unlocked[room]) break;
    // With rooms 2, 3 and 4 finished this makes 10 + 5 + 5 = 20 percent, and having passed the
    // normal levels makes it 30. Rooms before the first one bring nothing.
    if (row.RoomIdx >= firstRoom && FurnitureRules().IsAllDecorCategoryBought(row.RoomIdx))
      percent += row.RoomIdx == firstRoom ? ofFirst : ofOthers;
  }
  const LevelData* levels = LevelData::Instance();
  const bool isNormal = levels->IsNormal();
  return percent + (isNormal && levels->HasPassedNormalLeveling() ? ofAllLevels : 0);
}

void TournamentManager::AddProgressIfConditionMet(bool addBonus) {
  // Cleared before anything can return, so that the points of an earlier level aren't shown again.
  wonPoints = 0;
  // Kept before the check below, so a level that can't be counted now is still there for
  // CountEarlierLevels.
  wonLevels.push_back({LevelsOfRun(), addBonus});
  if (BackendManager::CheckIfCanUpdatedata()) return;
  for (const Shared& tournament : GetAllTournamentData()) {
    // Taken before Count changes the progress, so that the picture belongs to what this level was
    // counted for.
    const TournamentGameCondition* counted = tournament->FirstCondition();
    const int points = tournament->EarnsPoints() ? Count(wonLevels.back(), *tournament) : 0;
    // A locked tournament has got its points in Count by now, but they aren't shown as won. When
    // several bring points, the last one is shown.
    if (points <= 0 || !HasUnlocked(tournament->settings)) continue;
    wonPoints = points;
    wonTarget = counted ? counted->GetTargetSprite() : "";
  }
}

int TournamentManager::Count(const WonLevel& level, TournamentData& tournament) {
  int points = PointsOf(level.played, tournament.CurrentTargets());
  // The share is rounded down: 15 points with 30 percent get 4 more, which makes 19. Whether a
  // level gets it was settled when it was won, but the percentage is the present one.
  if (level.addsBonus) points += GetBonusPointValue(points);
  tournament.UpdateMyTournamentDataProgress(points);
  if (points <= 0) return 0;
  const std::string& id = tournament.settings.id;
  // A tournament is noted once, however many levels bring it points.
  if (std::ranges::find(gonnaShowTournamentId, id) == gonnaShowTournamentId.end()) gonnaShowTournamentId.push_back(id);
  WrapperClass::LogEvent("Submit Tournament", {{"Score", std::to_string(points)}}, true);
  return points;
}

void TournamentManager::CountEarlierLevels(TournamentData& race) {
  if (!race.EarnsPoints() || wonLevels.empty()) return;
  // The levels stay in the list, so this has to be called once for a race, or they count again.
  // Whether the race earns points is asked before the first level only.
  for (const WonLevel& level : wonLevels) Count(level, race);
  // One save covers the whole loop.
  SaveManager::SaveGame();
}

std::optional<Status> TournamentManager::GatheredInLevel() const {
  const GameStatus::Counts& counts = GameStatus::Instance().CurrentSessionStatus();
  // A tournament whose condition can't be read is passed over, and so is one for which the level
  // has brought nothing yet.
  for (const Shared& tournament : GetEarning())
    if (const TournamentGameCondition* condition = tournament->FirstCondition();
        condition && counts[condition->Status()] > 0)
      return condition->Status();
  return std::nullopt;
}

// --- Won and lost levels

namespace {

void CountWonLevel() {
  TournamentManager& tournaments = Tournaments();
  tournaments.AddProgressIfConditionMet(tournaments.GetCurrentBonusPointPercentage() > 0);
}

// Points are lost anyway after some losses in a row, and moves count only when a level is won.
bool ArePointsLost() {
  const std::optional<Status> gathered = Tournaments().GatheredInLevel();
  // After three losses in a row or more, points for this status are no longer reported as lost.
  const bool knowsIt = gathered == Status::earn_points && SaveManager::playerData().consecutiveFailCount > 2;
  return gathered && !knowsIt && gathered != Status::earn_moves;
}

// This object hooks both functions into the flow of a level; nothing here calls them directly.
const Feature tournamentLevels("points", {.beforeWinCounts = &CountWonLevel, .isLostWithLevel = &ArePointsLost});

}  // namespace
