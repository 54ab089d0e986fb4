#pragma once

#include "board/bombs/BombMix.h"
#include "foundation/kit/Pair.h"
#include "session/rules/LevelRule.h"

class SimpleChip;
struct Sprite;

// The player taps groups of one colour. Large groups leave a bomb; a tap on a bomb sets it off,
// together with all bombs that touch it.
class MatchClickRule final : public LevelRule {
 public:
  // A shape of group and the bomb that it makes.
  struct Combination {
    Ref<IChip> bomb;
    int minCount = 4;
    int minVCount = 1;  // rows and columns between its ends
    int minHCount = 1;
    const ::Sprite* helper = nullptr;  // shown on the chips of such a group
    bool vert = false;                 // which way it has to lie, when the two above differ
    // Makes one of two bombs: the one that the tapped chip shows.
    bool randomBetween = false;
    Ref<IChip> bombToRandom;

    bool IsSuitable(const std::vector<ISlotContent*>& content) const;
    void Describe(Fields& f);
  };
  using Group = std::vector<Slot*>;

  void Describe(Fields& f) override;

  Routine<> SessionModes(PlayingMode playingMode) override;
  void Control(bool isBegan, bool isPress, bool isOverUI, Vector2 point) override;
  bool IsThereAnyMoves() override;

  // The tap itself, without a finger. Nothing happens when it isn't the player's turn.
  void Tap(Slot* slot);
  // All groups that a tap would take, and the group of one slot, that slot first.
  std::vector<Group> FindMoves() const;
  static Group Matcher(Slot* first);

  std::vector<Combination> combinations;  // the first fitting row counts, here and below
  std::vector<BombMix> bombMixes;
  Ref<SlotRenderer> mark;  // template of the patch below a group that would make a bomb

 private:
  // A bomb mix that is about to happen.
  struct Mix {
    BombMix* row;
    IChip* first;
    IChip* second;
  };

  Routine<> Match(Ref<Slot> slot);
  Routine<> MatchGroup(Ref<Slot> slot);
  void HitGroup(const Group& group, Slot& slot);
  static void CountForReports(const std::string& madeBomb);
  const Combination* CombinationOf(const std::vector<ISlotContent*>& content) const;
  IChip* ChooseBomb(const std::vector<ISlotContent*>& content, const Slot& slot) const;

  Routine<> TriggerBomb(Ref<Slot> slot);
  static std::vector<IChip*> FindChain(const Slot& slot);
  std::optional<Mix> FindMix(const Slot& slot, const std::vector<IChip*>& chain);
  static void EnlargeMix(BombMix& row, const std::vector<IChip*>& chain);
  Routine<> MixBombs(Ref<Slot> slot, std::vector<Ref<IChip>> chain, Ref<IChip> first, Ref<IChip> second,
                     Ref<IChipMix> mixTemplate);
  Routine<> TweenInChip(Ref<IChip> chained, Ref<IChip> target);

  void PraiseMix();
  void ShowHelpers();
  Direction DrawDirection(const std::vector<ISlotContent*>& group) const;
  void HideHelpers();
  static void ShowHelper(ISlotContent* chip, const ::Sprite* texture, Direction direction);
  Routine<> KeepMarks();
  void ShowMark(const Group& group);
  void HideMarks();
  // Lets all full containers go; tells whether there was one.
  bool DestroyNeedToFilledChip();

  bool matching = false;
  // Chips that show a bomb, and which way it points. A group keeps its way as long as it stays.
  std::vector<std::pair<Ref<ISlotContent>, Direction>> helped, helpedBefore;
  std::vector<Ref<SlotRenderer>> marks;
  Pair<std::string> mixedBomb;  // waiting for its praise
};
