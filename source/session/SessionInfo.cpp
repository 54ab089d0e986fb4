/*
 * Counts a session's moves, score and stars, answers whether its goals are met, and tells
 * listeners about moves and points. Moves are spent on the session's own copy of the design, so
 * the selected level keeps its number.
 */
#include "session/SessionInfo.h"

#include <algorithm>

#include "board/Project.h"
#include "session/GameStatus.h"

SessionInfo::SessionInfo(const LevelDesign& levelDesign) : design(levelDesign) {}

// --- Moves

bool SessionInfo::BurnMove() {
  if (OutOfLimit()) return false;
  ++current->rule->moveDate;
  --design.movesCount;
  GameStatus::Instance().Add(Status::use_moves, 1);
  onUpdateTournamentProgress(design.movesCount);
  return true;
}

void SessionInfo::AddMoves(int count) {
  design.movesCount += count;
  onUpdateTournamentProgress(design.movesCount);
}

// --- Score

void SessionInfo::AddScorePoint(int count) {
  score += count;
  Project::onScoreChanged();
  // Compared as a count, so a jump over two limits is told once: with limits 100, 200 and 300,
  // going from 90 to 240 leads from no star straight to two.
  if (starCount == GetStarCount()) return;
  starCount = GetStarCount();
  Project::onReachedTheStar();
}

int SessionInfo::GetStarCount() const {
  if (score >= design.thirdStarScore) return 3;
  if (score >= design.secondStarScore) return 2;
  return score >= design.firstStarScore ? 1 : 0;
}

// --- Goals

bool SessionInfo::IsCompleteTarget() {
  // Once true it stays true, even if a goal changes later. A session without goals counts as
  // complete.
  if (!isCompleteTarget)
    isCompleteTarget =
        std::all_of(goals.begin(), goals.end(), [](const Ref<ILevelGoal>& goal) { return goal->IsComplete(); });
  return isCompleteTarget;
}

bool SessionInfo::DeepIndexUpdate(bool) { return false; }
CollectionGoal* SessionInfo::GoalFor(const std::function<bool(ISlotContent&)>&) const { return nullptr; }
void SessionInfo::WarnOfMissingGoal() const {}
