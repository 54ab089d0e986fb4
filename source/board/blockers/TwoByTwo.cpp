/*
 * Works out the square from the anchor or, without one, from the content's own slot, so whatever
 * mixes this in must also be an ISlotContent.
 */
#include "board/blockers/TwoByTwo.h"

#include "board/Slot.h"

std::vector<Slot*> TwoByTwo::GetFilledSlot(Slot* anchor) {
  const Slot& first = anchor ? *anchor : *dynamic_cast<ISlotContent&>(*this).slot;
  return {const_cast<Slot*>(&first), first[Side::Bottom], first[Side::Right], first[Side::BottomRight]};
}

std::map<Side, int> TwoByTwo::GetFilledSide() { return {{Side::Bottom, 1}, {Side::Right, 1}, {Side::BottomRight, 1}}; }
