#pragma once

#include "board/IChip.h"
#include "board/blockers/BlockerReaction.h"

// Rises by one cell after each action, as long as nothing below it has moved, and leaves the board
// through an exit at its top.
class Balloon final : public IChip, public IDropItem {
 public:
  void OnFirstFrame() override;
  void AfterMove();

 private:
  // Chips below it: they change when it has fallen.
  int CountBelow(const Slot& from) const;
  Routine<> Settle();
  Routine<> Rise(Ref<Slot> from, Ref<Slot> to);
  static bool CanChangePlaces(const Slot& from, const Slot& to);
  // Both on their way; false when one of them is gone.
  Routine<bool> Pass(Ref<IChip> other, Ref<Slot> from, Ref<Slot> to);

  int prevCount = -1;  // not known yet
  bool swaping = false;
};

class BalloonReaction final : public BlockerReaction<Balloon> {};
