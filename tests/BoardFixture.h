#pragma once

#include <map>
#include <string>
#include <vector>

#include "Folder.h"
#include "Testing.h"
#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "foundation/kit/Content.h"
#include "session/rules/LevelRule.h"

// Can't fall.
struct TestStone final : IChip, IAntiGravity {};
// Lie over a chip: the first lets others fall through, the second doesn't.
struct TestBubble final : IBlock, IClickableBlock, IPassableBlock, IDestroyable {
  bool CanItContainChip() const override { return true; }
  Routine<> Destroying() override { co_return; }
  int DestroyReward() const override { return 1; }
};
struct TestCage final : IBlock, IDestroyable {
  bool CanItContainChip() const override { return false; }
  Routine<> Destroying() override { co_return; }
  int DestroyReward() const override { return 2; }
};

// A floor over a chip, which it hides. It only counts its hits.
struct TestCarpet final : IBlock, ISlotRendererBlocker, IPassableBlock {
  bool CanItContainChip() const override { return true; }
  int Hit(HitReason) override { return ++hits; }
  int hits = 0;
};
// Covers two cells beside each other and counts its hits too.
struct TestSofa final : IChip, IMultiSlot {
  std::vector<Slot*> GetFilledSlot(Slot* anchor) override;
  std::map<Side, int> GetFilledSide() override { return {{Side::Right, 1}}; }
  bool CanChangeLayer() const override { return true; }
  bool CountAsASlot() const override { return true; }
  int Hit(HitReason) override { return ++hits; }
  int hits = 0;
};

// A rule that only holds its mode.
struct TestRule final : LevelRule {
  using LevelRule::mode;
  void Control(bool, bool, bool, Vector2) override {}
  bool IsThereAnyMoves() override { return true; }
};

using Rows = std::vector<std::string>;

// A small board in a running level, drawn as text from the top row down:
//   r g b y p c   chips of a colour, as capitals with a cage over them
//   #   a stone           .   an empty slot
//   o   an empty slot with a bubble        blank: no slot
//   S   the left half of a sofa; both halves are read as S
// Other templates get a sign in `signs`, or come by name with Place; the registry is `content`.
struct Board {
  Board();
  ~Board();

  // A template to make copies of.
  template <class T>
  T* Register(std::string name) {
    return AddTemplate(std::move(name))->Add<T>();
  }
  SceneObject* AddTemplate(std::string name);
  // All that the game's own board has, apart from the slots and chips of this one. Its power-ups are
  //   - |   rockets      @   a bomb      %   a battery      = ! +   lines      x   a colour bomb
  void UseGameTemplates();

  void Draw(const Rows& rows);
  Rows Read() const;
  ISlotContent* Place(std::string_view name, int x, int y);
  Slot& At(int x, int y) const;
  IChip& ChipAt(int x, int y) const;

  // Frames until a time has passed, or until nothing falls any more; that gives how long it took.
  void Run(float seconds, float step = 1 / 60.f);
  float Settle(float step = 1 / 60.f, float atMost = 30);

  static constexpr std::string_view letters = "rgbypc";  // of the colours
  const Folder data;
  std::map<char, std::string> signs{{'#', "Stone"}, {'o', "TestBubble"}, {'S', "Sofa"}};
  Content* content;
  TestRule* rule;
};
