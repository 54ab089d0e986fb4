/*
 * Builds a running level from a copy of its design, then tracks its moves, score, goals and the
 * window of a deep level. Both a new session and a loaded one go through Bake, which emits the
 * rule, colours the slots if asked, makes the goals and opens the deep window. The moves left are
 * counted in the session's own design copy, while match and move dates live in the rule.
 * Completion is latched in isCompleteTarget, so the answer outlasts the goals themselves.
 */
#include "board/SessionInfo.h"
#include "session/rules/LevelRule.h"

#include <algorithm>
#include <stdexcept>

#include "board/DeepLevelEdges.h"
#include "board/GameStatus.h"
#include "board/Project.h"
#include "board/Slot.h"
#include "board/goals/ColorCollectionGoal.h"
#include "engine/Log.h"
#include "foundation/kit/Content.h"
#include "foundation/kit/KitProfile.h"
#include "session/view/GameCamera.h"

SessionInfo::SessionInfo(const LevelDesign& levelDesign) : design(levelDesign.Clone()) {
  // SetMask goes first because BakeColors reads the mask; HelpColor goes last because it compares
  // the mask with colorTarget, which MakeGoals fills during Bake.
  SetMask();
  Bake(true);
  HelpColor();
}

// A loaded session passes false: its slots already hold real colours, and another trip through the
// mask would change them.
void SessionInfo::Bake(bool colorGeneration) {
  if (!design.type) throw std::invalid_argument("Level " + std::to_string(design.number) + " has no rule");
  rule = Content::Emit(design.type);
  activeArea = design.Area();
  if (colorGeneration) BakeColors();
  MakeGoals();
  // Comes after MakeGoals, since the direction of the first deep goal decides where the window
  // starts. It replaces the activeArea set above.
  if (design.deep) BeginDeepLevel();
}

void SessionInfo::MakeGoals() {
  for (LevelGoalInfo& info : design.goals) {
    if (!info.goal) continue;
    ILevelGoal* goal = Content::Emit(info.goal);
    goal->SetInfo(info, *this);
    goals.push_back(goal);
    const auto* colors = goal->As<ColorCollectionGoal>();
    if (!colors) continue;
    for (const auto& [color, count] : colors->colorTarget) {
      // colorTarget has room for one count per colour, so a second goal for the same colour would
      // overwrite the first.
      if (colorTarget.contains(color)) throw std::invalid_argument("Two goals ask for the same colour");
      colorTarget[color] = count;
    }
  }
}

bool SessionInfo::IsIn(PlayingMode mode) { return current && current->isPlaying && current->Mode() == mode; }

PlayingMode SessionInfo::Mode() const { return rule->GetMode(); }
int SessionInfo::MatchDate() const { return rule->matchDate; }
int SessionInfo::MoveDate() const { return rule->moveDate; }
bool SessionInfo::IsTargetReached() const { return rule->targetIsReached; }

// --- Moves

bool SessionInfo::BurnMove() {
  if (OutOfLimit()) return false;
  ++current->rule->moveDate;
  --design.movesCount;
  GameStatus::Instance().Add(Status::use_moves, 1);
  onUpdateTournamentProgress(design.movesCount);
  return true;
}

// Takes effect on the design copy, so the level's original design keeps its count.
void SessionInfo::AddMoves(int count) {
  design.movesCount += count;
  onUpdateTournamentProgress(design.movesCount);
}

// --- Score

void SessionInfo::AddScorePoint(int count) {
  score += count;
  Project::onScoreChanged();
  // The event fires once per call that changes the count, however many stars were passed. With
  // limits 10, 20 and 30, going from 5 to 25 fires once, and starCount is then 2.
  if (starCount == GetStarCount()) return;
  starCount = GetStarCount();
  Project::onReachedTheStar();
}

int SessionInfo::GetStarCount() const {
  // Tested from the highest limit down, so that the first hit is the answer.
  if (score >= design.thirdStarScore) return 3;
  if (score >= design.secondStarScore) return 2;
  return score >= design.firstStarScore ? 1 : 0;
}

// --- Goals

// The goals go with the field; the question may still come, when the player leaves.
bool SessionInfo::IsCompleteTarget() {
  // A goal that is gone counts as not complete, so completion has to be noticed while the goals
  // live. With no goals at all, all_of is true and the level counts as complete.
  if (!isCompleteTarget)
    isCompleteTarget =
        std::all_of(goals.begin(), goals.end(), [](const Ref<ILevelGoal>& goal) { return goal && goal->IsComplete(); });
  return isCompleteTarget;
}

// Goals without a target are passed over, and with several fitting goals the first in the list
// answers.
CollectionGoal* SessionInfo::GoalFor(const std::function<bool(ISlotContent&)>& isTarget) const {
  for (ILevelGoal* goal : goals)
    if (auto* collection = goal->As<CollectionGoal>();
        collection && collection->target && isTarget(*collection->target))
      return collection;
  return nullptr;
}

void SessionInfo::WarnOfMissingGoal() const { Log::Warning("[SessionInfo] No Goals found for this Target"); }

int SessionInfo::GetColorTargetVariant() const {
  for (const Ref<ILevelGoal>& goal : goals)
    if (const auto* colors = goal->As<ColorCollectionGoal>()) return colors->GetColorVariant();
  Log::Warning("[SessionInfo] No ColorCollectionGoal found");
  return 0;
}

// --- Deep levels

void SessionInfo::BeginDeepLevel() {
  // By default the window starts at the top: with deepHeight 20 and a height of 9 its lowest row
  // is 11. If the first deep goal leads upwards it starts at row 0; later deep goals have no say.
  deepIndex = design.deepHeight - design.height();
  for (ILevelGoal* goal : goals)
    if (auto* deepGoal = goal->As<IDeepLevelGoal>()) {
      if (deepGoal->GetDirection() == DeepLevelDirection::Up) deepIndex = 0;
      break;
    }
  activeArea = {{0, deepIndex}, design.fieldSize};
  if (auto* edges = Content::GetTemplate<DeepLevelEdges>()) Content::Emit(edges);
}

bool SessionInfo::DeepIndexUpdate(bool force) {
  if (!design.deep) return false;
  // The first deep goal that isn't complete moves the window; once it is done the next one takes
  // over, and with none left the window rests.
  const auto leads = [](const Ref<ILevelGoal>& goal) { return !goal->IsComplete() && goal->As<IDeepLevelGoal>(); };
  const auto leader = std::find_if(goals.begin(), goals.end(), leads);
  if (leader == goals.end()) return false;

  const int change = (*leader)->As<IDeepLevelGoal>()->ChangeDeepIndex();
  // With deepHeight 20 and a height of 9 the index stays within 0 and 11, so a change of -3 from
  // row 1 ends at row 0.
  const int newIndex = std::clamp(deepIndex + change, 0, design.deepHeight - design.height());
  // With `force` the area and the active slots are worked out again even if the row is the same,
  // and the result is true then as well. The camera moves only without it.
  if (newIndex == deepIndex && !force) return false;
  deepIndex = newIndex;
  activeArea = {{0, deepIndex}, design.fieldSize};
  Slot::CalculateActiveSlots();
  if (!force && GameCamera::main) GameCamera::main->ShowField(3);
  return true;
}

// --- For the game's makers

std::vector<std::string> SessionInfo::SessionEventKeys() const {
  const KitProfile::LevelStatistic before = kitProfile.level(Level());
  const std::pair<const char*, int> numbers[] = {
      {"Level Number:", Level()},
      {"Score:", score},
      {"Best Score:", before.bestScore},
      {"Total Session Count:", kitProfile.sessionCount()},
      {"Session Count:", before.totalCount},
      {"Successed Count:", before.successedCount},
      {"Failed Count:", before.failedCount},
      {"Escaped Count:", before.escapedCount},
  };
  std::vector<std::string> lines;
  for (const auto& [name, number] : numbers) lines.push_back(name + std::to_string(number));
  return lines;
}
