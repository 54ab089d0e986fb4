/*
 * Draws a cage in two parts around its chip and plays a cue when it breaks.
 */
#include "board/blockers/Cage.h"

#include "board/Slot.h"
#include "board/SpriteHelper.h"
#include "engine/Classes.h"
#include "engine/Fields.h"

template struct Registered<Cage>;
static const ReactionKind<CageReaction> cageKind;

void Cage::Describe(Fields& f) {
  IBlock::Describe(f);
  f("cageFront", cageFront)("cageBack", cageBack);
}

void Cage::SetSorting() {
  const int order = slot->SortingOrder();
  // The front takes the last order of the cell and the back the one before its first: with a slot
  // order of 100 and 10 orders a cell, 109 and 99.
  cageFront->SetSorting(order + Slot::ordersOfCell - 1);
  cageBack->SetSorting(order - 1);
}

Routine<> Cage::Destroying() {
  PlayCue("Destroying");
  co_return;
}
