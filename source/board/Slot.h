#pragma once

#include <array>
#include <optional>
#include <utility>
#include <vector>

#include "board/IBlock.h"
#include "board/IChip.h"
#include "board/ISlotModifier.h"
#include "board/SlotGrid.h"

class SetSpriteColor;

// One cell of the board. It knows its neighbours and where its chip falls, and holds at most one
// chip, at most one block over it, and any number of modifiers. Everything on the board is hit
// through its slot, which decides who takes the hit.
class Slot final : public ILiveContent, public IAnimated {
 public:
  Slot();
  void Describe(Fields& f) override;
  void Initialize() override;
  void OnDestroy() override;
  std::vector<std::string> GetAnimationNames() const override { return {"Highlight", "Unlight"}; }

  // --- The board
  static inline RunState<SlotGrid> all;
  // Those in the window that a deep level shows; the others take no part in play.
  static inline RunState<SlotGrid> allActive;
  // Cells that the player may use; without a list all of them.
  static inline RunState<std::optional<std::vector<int2>>> interactive{std::vector<int2>{}};

  static Slot* HasSlot(int2 position) { return all->At(position); }
  // Links all slots with each other, once they all exist.
  static void InitializeAll();
  // To be called when the active window has moved.
  static void CalculateActiveSlots();
  static bool IsInteractive(const Slot* slot);

  // --- Its place
  int2 position;
  int x() const { return position.x; }
  int y() const { return position.y; }
  // By side; none where no slot is.
  std::array<Ref<Slot>, 8> nearSlot;
  Slot* operator[](Side side) const {
    return side == Side::Null ? nullptr : nearSlot[static_cast<std::size_t>(side)].Get();
  }
  // The first order in which its contents are drawn; the next ones are theirs too.
  static constexpr int ordersOfCell = 12;
  int SortingOrder() const;
  bool isActiveSlot = false;

  // --- Contents
  Ref<IBlock> block;
  Ref<IChip> chip;
  std::vector<Ref<ISlotModifier>> modifiers;

  // Moves a chip here from the slot that it was in. It stays where it is drawn and travels on its own.
  void SetChip(IChip* newChip);
  // Block, chip and modifiers, in this order.
  std::vector<ISlotContent*> Content() const;
  // What the player sees and taps: the block, unless it lets taps through, or the chip.
  ISlotContent* GetCurrentContent() const;
  // Takes it in or out, without a word to the content.
  void AttachContent(ISlotContent* item);
  void DetachContent(ISlotContent* item);
  template <class T>
  T* GetModifier() const {
    for (const Ref<ISlotModifier>& modifier : modifiers)
      if (T* found = modifier->As<T>()) return found;
    return nullptr;
  }

  // --- Hits
  // Gives the score.
  int Hit(HitReason reason);
  // Shows the score too.
  void HitAndScore(HitReason reason = HitReason::Unknown);

  // --- Falling
  // Where its chip falls, and the slot that it reaches there, or none.
  std::vector<std::pair<Side, Ref<Slot>>> falling;
  Slot* FallTarget(Side side) const;
  void CulculateFallingSlot();
  // Chips leave it by falling only while this is set.
  bool gravity = true;
  // Tries to let the chip fall on by one slot; true when it did.
  bool GravityReaction();

  // --- Colour and cues
  ItemColor Color() const;
  void Repaint(ItemColor newColor);
  void Highlight();
  void Unlight();
  void OnPress();
  void OnUnpress();
  bool isPressed = false;

  void Serialize(XmlElement element) const;

  Ref<SetSpriteColor> highlight;
  Ref<ContentAnimator> animator;

 private:
  Slot* ChooseTarget() const;
  Slot* ChooseLargeTarget(IChip& falls) const;
  void MoveChip(IChip& falls, Slot& target);
  bool LeaveThroughExit(IChip& falls);
  void ShowDust();
};
