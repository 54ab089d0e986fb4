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

// --- The statistics of the last levels; the one just played is the last

// None when the run hasn't seen as many.
const GameStatus::Counts* LevelBefore(int levels) {
  const GameStatus& statistics = GameStatus::Instance();
  const int index = statistics.SessionCount() - 1 - levels;
  return index < 0 ? nullptr : &statistics.GetSessionStatus(index);
}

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

bool IsConditionMet(const TournamentGameCondition& condition) {
  const auto test = condition.Read();
  for (int before = 0; test && before <= condition.consecutive; ++before) {
    const GameStatus::Counts* level = LevelBefore(before);
    if (!level || !Compare((*level)[test->status], test->comparison, test->value)) return false;
  }
  return test.has_value();
}

int GetGainedProgress(const TournamentTarget& target) {
  std::int64_t fixed = 0;
  if (target.progressGain != "value" && target.progressGain != "target")
    return types::ReadNumber(target.progressGain, fixed) ? static_cast<int>(fixed) : 0;
  if (target.conditions.empty()) return 0;
  const TournamentGameCondition& condition = target.conditions.front();
  const auto test = condition.Read();
  if (target.progressGain == "target") return test->value * condition.consecutive;
  int sum = 0;
  for (int before = 0; before <= condition.consecutive; ++before) sum += (*LevelBefore(before))[test->status];
  return sum;
}

// The best of the targets that were met.
int PointsOf(const std::vector<TournamentTarget>& targets) {
  int points = 0;
  for (const TournamentTarget& target : targets)
    if (std::ranges::all_of(target.conditions, IsConditionMet)) points = std::max(points, GetGainedProgress(target));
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
    if (room >= unlocked.size() || !unlocked[room]) break;
    if (row.RoomIdx >= firstRoom && FurnitureRules().IsAllDecorCategoryBought(row.RoomIdx))
      percent += row.RoomIdx == firstRoom ? ofFirst : ofOthers;
  }
  const LevelData* levels = LevelData::Instance();
  const bool isNormal = levels->IsNormal();
  return percent + (isNormal && levels->HasPassedNormalLeveling() ? ofAllLevels : 0);
}

void TournamentManager::AddProgressIfConditionMet(bool addBonus) {
  wonPoints = 0;
  if (BackendManager::CheckIfCanUpdatedata()) return;
  for (const Shared& tournament : GetAllTournamentData()) {
    if (!tournament->EarnsPoints()) continue;
    int points = PointsOf(tournament->CurrentTargets());
    if (addBonus) points += GetBonusPointValue(points);
    tournament->UpdateMyTournamentDataProgress(points);
    if (points <= 0) continue;
    if (HasUnlocked(tournament->settings)) wonPoints = points;
    const std::string& id = tournament->settings.id;
    if (std::ranges::find(gonnaShowTournamentId, id) == gonnaShowTournamentId.end())
      gonnaShowTournamentId.push_back(id);
    WrapperClass::LogEvent("Submit Tournament", {{"Score", std::to_string(points)}}, true);
  }
}

std::optional<Status> TournamentManager::GatheredInLevel() const {
  const GameStatus::Counts& counts = GameStatus::Instance().CurrentSessionStatus();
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
  const bool knowsIt = gathered == Status::earn_points && SaveManager::playerData().consecutiveFailCount > 2;
  return gathered && !knowsIt && gathered != Status::earn_moves;
}

const Feature tournamentLevels("points", {.beforeWinCounts = &CountWonLevel, .isLostWithLevel = &ArePointsLost});

}  // namespace
