/*
 * Grows the foam by one cell each time its reaction runs, unless foam was destroyed since the last
 * run. Foam::Destroying raises a flag in SessionInfo, and React lowers it and leaves it at that.
 * Otherwise React collects the foamed cells, picks one of their free neighbours at random and puts
 * a new foam there.
 */
#include "board/blockers/Foam.h"

#include <algorithm>
#include <utility>
#include <vector>

#include "board/BoardContents.h"
#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "board/blockers/Cage.h"
#include "engine/Classes.h"
#include "foundation/kit/Collections.h"
#include "shell/AudioAssistant.h"

template struct Registered<Foam>;
static const ReactionKind<FoamReaction> foamKind;

Routine<> Foam::Destroying() {
  SessionInfo::current->wasFoamCrushed = true;
  return OneHitBlocker::Destroying();
}

namespace {

Foam* FoamIn(const Slot& slot) {
  ISlotContent* content = slot.GetCurrentContent();
  return content ? content->As<Foam>() : nullptr;
}

std::vector<Slot*> FoamedSlots() {
  std::vector<Slot*> foamed;
  for (Slot* slot : *Slot::allActive)
    if (FoamIn(*slot)) foamed.push_back(slot);
  return foamed;
}

// Only what has no name of its own is overgrown: a goal's content would be lost without counting. Cages
// keep it out, and so does a block that no hit could clear it from.
bool CanSpreadTo(const Slot* slot) {
  if (!slot || !slot->isActiveSlot || FoamIn(*slot)) return false;
  IBlock* block = slot->block;
  if (block && (block->As<Cage>() || !block->CanItContainChip())) return false;
  return !slot->chip || slot->chip->shortName.empty();
}

std::vector<Slot*> CellsAround(const std::vector<Slot*>& foamed) {
  // A cell that touches several foams is listed once, so having more foamed neighbours gives it no
  // extra entries in the draw.
  std::vector<Slot*> free;
  for (const Slot* slot : foamed)
    for (const Side side : {Side::Right, Side::Top, Side::Left, Side::Bottom})
      if (Slot* near = (*slot)[side]; CanSpreadTo(near) && std::ranges::find(free, near) == free.end())
        free.push_back(near);
  return free;
}

}  // namespace

Routine<ReactionResult> FoamReaction::React() {
  // Reading the flag also clears it, so however many foams went, they hold back a single run.
  if (std::exchange(SessionInfo::current->wasFoamCrushed, false)) co_return ReactionResult::Gravity;
  const std::vector<Slot*> foamed = FoamedSlots();
  Slot* next = Utils::GetRandom(CellsAround(foamed));
  // Each candidate is a neighbour of some foamed cell, so past this check foamed has at least one
  // entry and front() below is valid.
  if (!next) co_return ReactionResult::Gravity;

  ISlotContent* grown = BoardContents::Add(FoamIn(*foamed.front()), next, ItemColor::Unknown, true, true, true);
  // The list was made before the new foam was added, hence the one on top: three foams that spread
  // are reported as 4.
  Project::onChipMultiply(static_cast<int>(foamed.size()) + 1);
  if (grown->animator) grown->animator->Play("Multiply");
  AudioAssistant::Shot("foam_generate");
  co_return ReactionResult::Gravity;
}
