#pragma once

#include "board/bombs/BombMix.h"
#include "session/rules/LevelRule.h"

// The player swaps two neighbours and has to make a line of three or a square.
class MatchThreeSwapRule final : public LevelRule, public ISounded {
 public:
  // A shape of match and the bomb that it makes.
  struct Combination {
    enum class Type { Horizontal, Vertical, Cross, Square, Lined, Any };

    Ref<IChip> bomb;
    Type type = Type::Horizontal;
    int minCount = 4;

    void Describe(Fields& f);
  };

  // A match around one slot, as it lies there in this frame.
  struct Solution {
    int2 position;
    ItemColor color = ItemColor::Unknown;
    std::vector<ISlotContent*> contents;  // the slot's own one first
    bool vertical = false;
    bool horizontal = false;
    bool square = false;
    IChip* bomb = nullptr;
    Slot* bombSlot = nullptr;

    int Count() const { return static_cast<int>(contents.size()); }
    // Where its bomb goes, on a content for which the condition holds; or none.
    Slot* GetCenteredSlot(const std::function<bool(ISlotContent*)>& condition = nullptr) const;
  };

  struct Move {
    int2 from;
    int2 to;
    std::vector<ISlotContent*> contents;  // of the better match that it makes
    int potencial = 0;
  };

  void Describe(Fields& f) override;
  std::vector<std::string> GetSoundNames() const override { return {"SwapBegin", "SwapFailed"}; }

  Routine<> SessionModes(PlayingMode playingMode) override;
  void Control(bool isBegan, bool isPress, bool isOverUI, Vector2 point) override;
  void LetGo() override { pressedSlot = nullptr; }
  bool IsThereAnyMoves() override { return !FindMoves().empty(); }
  bool IsThereAnySolutions() override { return !FindSolutions().empty(); }
  std::optional<Colors> ColorGeneration(const Colors& colors, const NearColors& nears, GenerationType type) override;

  void SwapByPlayer(Slot* slot, Side side);
  std::optional<Solution> MatchAnaliz(Slot* slot) const;
  std::vector<Solution> FindSolutions() const;
  std::vector<Move> FindMoves() const;
  std::vector<Vector2> FindEasyMove() const override;

  std::vector<Combination> combinations;
  std::vector<BombMix> bombMixes;
  bool squares = true;
  float swap_duration = 0.2f;
  float hint_delay = 10;  // 0 gives no hints

  // The two slots of the last swap: matches put their bombs there.
  static inline RunState<std::vector<Ref<Slot>>> lastSwaped;

 private:
  std::optional<Solution> MatchAnyColor(Slot* slot, IColored& colored) const;
  // Exchanges the chips of two slots in their books only; twice restores the board.
  static void AnalizSwap(Slot& a, Slot& b);
  const BombMix* FindMix(const IChip& a, const IChip& b) const;

  bool CanSwap(const Slot& a, const Slot& b) const;
  Routine<> SwapByPlayerRoutine(Ref<Slot> a, Ref<Slot> b);
  Routine<> Exchange(Ref<IChip> first, Ref<IChip> second);
  static void SwapChips(Slot& a, Slot& b);
  Routine<> MixBombs(Ref<Slot> a, Ref<Slot> b, Ref<IChipMix> mixTemplate);

  // --- What a match brings, in MatchThreeMatches.cpp
  std::vector<Solution> ChooseSolutions() const;
  bool Fits(const Combination& row, const Solution& solution) const;
  void ChooseBomb(Solution& solution) const;
  Routine<> MatchSolutions();

  Routine<> ShowHint();

  int matchTrick = 0;  // matches since the last wait
  bool mixTrick = false;
  bool swaping = false;
  Vector2 startPoint;
  Ref<Slot> pressedSlot;
};
