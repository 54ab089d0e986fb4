#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "board/Capabilities.h"
#include "board/ContentSound.h"
#include "board/PlayingMode.h"
#include "board/Reaction.h"
#include "engine/Xml.h"
#include "foundation/kit/ILiveContent.h"
#include "session/view/ScoreBonus.h"

class CompleteBonus;
class IEffect;
class GuideHand;
class SlotRenderer;
struct BombMix;

// The rule of a running level. It leads the level from mode to mode; subclasses decide what the
// player can do and what it makes.
//
// A mode has three parts that run one after the other: the common beginning, the rule's own part and
// the common end. They wait like every routine, and yield the mode that comes next, a frame later:
//   co_yield PlayingMode::Gravity;        // nothing behind this line runs
// When a mode ends without another one, the level is over.
class LevelRule : public ILiveContent {
 public:
  // What a new chip's colour is wanted for: which are possible, or one of them for a cell of a
  // chequered board.
  enum class GenerationType { AllUnkonwn, EvenSlots, OddSlots, EvenFinal };
  using Colors = std::vector<ItemColor>;
  using NearColors = std::map<Side, ItemColor>;

  static constexpr int defaultBonusCoins = 50;
  static constexpr int defaultBonusGem = 1;

  void Describe(Fields& f) override;
  void Initialize() override;
  void OnPause(bool isPausing) override;
  void OnDestroy() override;

  // --- What a rule decides
  virtual Routine<> SessionModes(PlayingMode playingMode);
  // The player's finger, in the world: each place on its way, and each frame in which it isn't down.
  virtual void Control(bool isBegan, bool isPress, bool isOverUI, Vector2 point) = 0;
  // A page comes over the board: what the finger holds is no move any more.
  virtual void LetGo() {}
  virtual bool IsThereAnyMoves() = 0;
  // The board already holds a match that resolves itself.
  virtual bool IsThereAnySolutions() { return false; }
  // Colours for a cell, out of the given ones, so that the start gives no matches away. None leaves
  // the cell as it is.
  virtual std::optional<Colors> ColorGeneration(const Colors& colors, const NearColors& nears, GenerationType type);
  // The way of a finger that makes a move, for rules that a hand explains.
  virtual std::vector<Vector2> FindEasyMove() const { return {}; }
  virtual void Serialize(XmlElement) const {}
  virtual void Deserialize(XmlElement) {}

  // --- The session
  void Run();
  PlayingMode GetMode() const;
  // Without force only while the level waits for the player. Never with force from within a mode.
  void SetMode(PlayingMode newMode, bool force);
  // Developer commands.
  void Complete();
  void Fail();
  // Deals the chips anew until there is a move; false when there is none after 100 times.
  bool Shuffle(bool immediate);
  // One text for each goal: "0|12|".
  std::string GetGoalLeft() const;

  // --- Clocks of the board: one counts matches, one moves. What was born in a match isn't hit by it.
  int matchDate = 0;
  int moveDate = 0;

  // --- Of the template
  std::vector<ScoreBonus> scoreBonus;
  Ref<SlotRenderer> slotRenderer;
  Ref<IEffect> birthEffect;  // of a power-up
  std::string soundTrack = "None";
  Ref<GuideHand> hand;
  std::string howToPlay;  // key of a text that comes with the goals, for rules that are rare

  // --- The end of the level
  bool targetIsReached = false;  // from now on chips and bombs count for no tournament, season or task
  Ref<CompleteBonus> bonus;      // made when it is first needed

  // Containers on the board that swallow what is destroyed.
  std::vector<Ref<INeedToFilled>> needToFilledChipList;
  std::vector<Ref<INeedToFilled>> GetNeedToFilledChips() const;

  // What tutorials go on by.
  static void RaiseDialogueEvent(std::string trigger);

 protected:
  // The colours that match none of the straight neighbours.
  static Colors WithoutNear(const Colors& colors, const NearColors& nears);
  static bool IsMixOf(const BombMix& row, const IChip& a, const IChip& b);
  // Matched chips on their way to the slots where their matches come together. Those that are
  // destroyed meanwhile stay where they are.
  struct Slide {
    Ref<ISlotContent> content;
    Ref<Slot> to;
  };
  static Routine<> SlideTogether(std::vector<Slide> slides, float speed);
  // A new power-up springs up over all others, and nothing falls before it is there.
  Routine<> ShowBirth(Ref<ISlotContent> powerUp);
  // The larger the group that goes, the higher it sounds.
  static void PlayPop(std::size_t chips);
  // Keeps a flag of the rule set while it exists: no way out of a routine forgets it, not even an error.
  class Raised {
   public:
    explicit Raised(bool& flag) : flag(flag) { flag = true; }
    ~Raised() { flag = false; }
    Raised(const Raised&) = delete;

   private:
    bool& flag;
  };

  PlayingMode mode = PlayingMode::NA;
  int settledDate = 0;          // the last match after which the board fell
  bool isGenerateBomb = false;  // told to the tutorials when the board is at rest
  Ref<ContentSound> sound;

 private:
  // --- How a level begins, in LevelRuleStart.cpp
  Routine<> _Session();
  Routine<> ShowLevel();
  void StartTutorial();
  static void BeginQuests();
  void OnDialogueActionTriggered(std::string action);

  // --- The road through it, in LevelRule.cpp
  void BeginMode(PlayingMode playingMode);
  Routine<> SessionPipeline(PlayingMode playingMode);
  Routine<> PreSessionModes(PlayingMode playingMode);
  Routine<> PostSessionModes(PlayingMode playingMode);
  Routine<> BeginWait();
  Routine<> BeginMatching();
  Routine<> EndWait();
  Routine<> EndMatching();
  Routine<> EndGravity();
  Routine<> RunReaction();
  Routine<> EnsureMove();
  static Routine<> CrossBoard(Ref<IChip> chip);
  Routine<> CheckTargets();
  Routine<> RunBonus();
  Routine<> RunBooster();
  // Runs a part of the level by itself: an error in it ends only that part. False after an error.
  Routine<bool> RunApart(Routine<> part);
  Routine<> React();
  void KeepReactionsOfLevel();
  static bool IsSettled();

  // --- Its end, in LevelRuleEnd.cpp
  Routine<> CompleteLevel();
  void EarnWin();
  // Gives the player what the level brings, once.
  void CountWin();
  void CountNormalWin() const;
  Routine<> YouWin();
  Routine<> ShowNormalWin();
  Routine<> YouLose();
  static void CheckProgressLoseInfo();

  // Not event levels, nor the challenge levels that follow when all others are won. Known from the start, since the
  // win itself leads the player on.
  bool givesCoins = false;
  bool isWinCounted = false;

  Routine<> currentSessionPipeline;

  // Reactions of this level, and those of them that still have to run after the present move.
  std::vector<std::unique_ptr<Reaction>> reactions;
  std::vector<Reaction*> reactors;
  ReactionResult reactionResult = ReactionResult::Complete;  // of the last one that ran
  bool hasInit = false;                                      // the level's reactions were chosen
  bool hasDrop = false;                                      // all of the present move have run
  int lastReactionMove = -1;                                 // moves left when they were last armed
  int eachMoveReaction = -1;                                 // moves left at which those of a move are due
};
