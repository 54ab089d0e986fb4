#pragma once

#include <string>
#include <vector>

#include "board/ISlotContent.h"
#include "board/PlayingMode.h"
#include "board/StarType.h"
#include "board/goals/CollectionGoal.h"
#include "engine/Event.h"
#include "engine/OrderedMap.h"

class IBooster;
class LevelRule;

// The running level: its rule and goals, moves, score and colours. One session counts at a time, and
// the whole board reads and changes the level through it.
class SessionInfo {
 public:
  static inline Current<SessionInfo> current;

  // An empty level, to be filled by hand.
  SessionInfo() = default;
  // Makes a level ready from a copy of its design: colours are chosen, rule and goals are made.
  // Throws when the design can't be played.
  explicit SessionInfo(const LevelDesign& levelDesign);

  struct Settings {
    bool mBoostersEnable = true;  // boosters that wait for a target (IMultipleUseBooster)
    bool sBoostersEnable = true;  // those that work at once (ISingleUseBooster)
    bool allowsToSave = true;
    bool showHints = true;
  };
  Settings settings;

  LevelDesign design;
  Ref<LevelRule> rule;
  std::vector<Ref<ILevelGoal>> goals;
  bool isPlaying = false;
  // A level is being played, and that is what it does.
  static bool IsIn(PlayingMode mode);
  int Level() const { return design.number; }

  // --- What the board asks the rule
  PlayingMode Mode() const;
  int MatchDate() const;
  int MoveDate() const;
  bool IsTargetReached() const;

  // --- Moves
  int GetMovesCount() const { return design.movesCount; }
  bool OutOfLimit() const { return design.movesCount < 1; }
  // False when there was none left.
  bool BurnMove();
  void AddMoves(int count);
  // Without telling anyone.
  void AddMove() { ++design.movesCount; }
  Event<int> onUpdateTournamentProgress;  // moves left

  // --- Score
  int GetScore() const { return score; }
  void AddScorePoint(int count);
  int GetStarCount() const;
  StarType GetStar() const { return static_cast<StarType>(GetStarCount()); }
  void ReachTheThiedStar() { score = design.thirdStarScore; }

  // --- Goals
  // Stays true once it was.
  bool IsCompleteTarget();
  // A goal of exactly this class is there.
  template <class Goal>
  bool IsLevelGoal() const;
  // The first goal of a class, or the first that collects such contents, is complete or not there.
  template <class Goal>
  bool IsCompleteTarget() const;
  template <class Chip>
  bool IsChipCompleteTarget() const;
  template <class Chip>
  int ChipCompleteTargetLeft() const;
  // How many colours the level's colour goal asks for.
  int GetColorTargetVariant() const;

  // --- Colours, in SessionColors.cpp
  // From the design's colours to those of this session, and how often new chips take each.
  OrderedMap<ItemColor, ItemColor> colorMask;
  OrderedMap<ItemColor, float> colorWeight;
  OrderedMap<ItemColor, int> colorTarget;  // what colour goals ask for
  // Those of this session, each once, and any of them.
  std::vector<ItemColor> ColorsInPlay() const;
  ItemColor RandomColor() const;

  // --- Deep levels
  // The part of the field that is played.
  area activeArea;
  int deepIndex = 0;  // its lowest row

  // Foam was cleared away since it last could spread.
  bool wasFoamCrushed = false;
  // Follows the goals; true when the window moved.
  bool DeepIndexUpdate(bool force);

  // --- The player's choices
  Ref<IBooster> mBooster;  // armed, waiting for its turn
  bool boosterSelected = false;
  bool bonusSkipped = false;
  int playOnCount = 0;
  int totalWatchAdsForMovesInThisLevel = 0;
  int swapEvent = 0;  // swaps that were made

  // --- Its end, also for those who ask when the board has gone
  int moveLeftBeforeBonus = 0;
  int bonusCoins = 0;
  int totalCouponEarned = 0;
  bool completeWithCheat = false;

  // For the game's makers: how the level stands, and how the player did in it before.
  std::vector<std::string> SessionEventKeys() const;

  // --- The saved session, in SessionSave.cpp. Each level writes it on its way, but the game continues none: who comes
  // back to a level begins it anew.
  static constexpr const char* sessionSaveKey = "lastSession";
  void Save(bool force) const;
  std::string ToXml() const;
  static void RemoveSavedSession();
  // None when there is none, or when it can't be read.
  static std::shared_ptr<SessionInfo> Load();
  static std::shared_ptr<SessionInfo> FromXml(std::string_view text);

 private:
  void Bake(bool colorGeneration);
  void MakeGoals();
  void BeginDeepLevel();

  void SetMask();
  std::vector<ItemColor> PreferredColors() const;
  void BakeColors();
  void HelpColor();
  void DebugColorWeight() const;

  CollectionGoal* GoalFor(const std::function<bool(ISlotContent&)>& isTarget) const;
  void WarnOfMissingGoal() const;

  int score = 0;
  int starCount = 0;
  bool isCompleteTarget = false;
};

template <class Goal>
bool SessionInfo::IsLevelGoal() const {
  for (ILevelGoal* goal : goals)
    if (const auto& goalType = typeid(*goal); goalType == typeid(Goal)) return true;
  return false;
}

template <class Goal>
bool SessionInfo::IsCompleteTarget() const {
  if (isCompleteTarget) return true;
  for (const Ref<ILevelGoal>& goal : goals)
    if (auto* found = goal->As<Goal>()) return found->IsComplete();
  return true;
}

template <class Chip>
bool SessionInfo::IsChipCompleteTarget() const {
  if (isCompleteTarget) return true;
  CollectionGoal* goal = GoalFor([](ISlotContent& target) { return target.As<Chip>() != nullptr; });
  return !goal || goal->IsComplete();
}

template <class Chip>
int SessionInfo::ChipCompleteTargetLeft() const {
  if (isCompleteTarget) return 0;
  CollectionGoal* goal = GoalFor([](ISlotContent& target) { return target.As<Chip>() != nullptr; });
  if (!goal) WarnOfMissingGoal();
  return goal ? goal->GetCurrentTargetLeft() : 0;
}
