/*
 * Gives a floor its odd colour where x + y is odd, as at (2, 3); at (2, 2) the sprite keeps its
 * own.
 */
#include "board/SlotFloor.h"

#include "board/Slot.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SpriteRenderer.h"

template struct Registered<SlotFloor>;

void SlotFloor::Describe(Fields& f) { f("odd", odd); }

void SlotFloor::OnFirstFrame() {
  const int2 cell = object->GetAbove<Slot>()->position;
  if ((cell.x + cell.y) % 2 != 0) object->Get<SpriteRenderer>()->color = odd;
}
