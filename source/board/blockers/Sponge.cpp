/*
 * Plays its sound while the sponge goes, then puts a bubble on its own cell and on the neighbours
 * that can take one, and reports how many bubbles the board now holds.
 */
#include "board/blockers/Sponge.h"

#include <vector>

#include "board/BoardContents.h"
#include "board/Project.h"
#include "board/Slot.h"
#include "board/blockers/Bubble.h"
#include "engine/Classes.h"
#include "shell/AudioAssistant.h"

template struct Registered<Sponge>;

Routine<> Sponge::Destroying() {
  AudioAssistant::Shot("generate_bubble");
  return OneHitBlocker::Destroying();
}

namespace {

// What bubbles can burst with, or nothing.
bool TakesBubble(const Slot* slot) {
  if (!slot) return false;
  ISlotContent* content = slot->GetCurrentContent();
  return !content || (content->As<IDestroyable>() && !content->As<IMultiSlot>() && !content->As<IUnited>());
}

}  // namespace

void Sponge::OnEndDestroying() {
  std::vector<Slot*> cells;
  // All cells are chosen before a bubble is added, so that a new bubble can't change the test of
  // the next cell.
  for (const Ref<Slot>& near : slot->nearSlot)
    if (TakesBubble(near)) cells.push_back(near);
  cells.push_back(slot);
  for (Slot* cell : cells)
    if (cell->isActiveSlot && !cell->block) BoardContents::Add<Bubble>(cell, ItemColor::Unknown, true);
  Project::onChipDestroyLayer(Bubble::CountOnBoard(), "Bubble");
}
