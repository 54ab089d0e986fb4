/*
 * Turns the announcement that a matched content is about to go into hits on the blocker's own
 * cells that touch it. Watch stores self and subscribes, so it has to run before anything else
 * here is used. OnContentDestroyed then drops what does not concern this blocker, walks the cells
 * that it covers and asks IsDue before it hands a hit to OnMatchBeside.
 */
#include "board/blockers/DamagedBeside.h"

#include "board/Project.h"
#include "board/SessionInfo.h"
#include "board/SimpleChip.h"
#include "board/Slot.h"

void DamagedBeside::Watch() {
  // A cross cast, because this class is not an ISlotContent itself; the derived kind brings that
  // base.
  self = dynamic_cast<ISlotContent*>(this);
  HeardFrom().Add(self, [this](ISlotContent* content) { OnContentDestroyed(content); });
}

// --- What kinds may decide otherwise

bool DamagedBeside::IsDamagedBy(ISlotContent& matched) const { return matched.As<SimpleChip>(); }

DamagedBeside::HowOften DamagedBeside::DamagedHowOften() const {
  return self->As<ILayered>() ? HowOften::OnceAMatch : HowOften::Always;
}

void DamagedBeside::OnMatchBeside(Slot& cell, ISlotContent&) { cell.HitAndScore(); }

Event<ISlotContent*>& DamagedBeside::HeardFrom() const { return Project::onSlotContentPrepareToDestroy; }

// --- All blockers hear of each destruction, so the cheap tests come first

void DamagedBeside::OnContentDestroyed(ISlotContent* content) {
  if (content->hitReason != HitReason::Matching || content == self || self->destroying) return;
  if (!content->slot || !self->slot || !IsDamagedBy(*content)) return;
  const int2 place = content->slot->position;
  // Distance 1 takes in the four neighbours but no diagonal. IsDue stays last since it writes a
  // date: asked for a cell too far away, it would use up the hit of this turn.
  for (Slot* cell : Cells())
    if (cell && cell->position.FourSideDistanceTo(place) <= 1 && IsDue()) OnMatchBeside(*cell, *content);
}

std::vector<Slot*> DamagedBeside::Cells() const {
  if (auto* large = self->As<IMultiSlot>()) return large->GetFilledSlot();
  return {self->slot};
}

bool DamagedBeside::IsDue() const {
  const HowOften howOften = DamagedHowOften();
  auto* chip = self->As<IChip>();
  if (!chip || howOften == HowOften::Always) return true;
  const SessionInfo& session = *SessionInfo::current;
  const int now = howOften == HowOften::OnceAMove ? session.MoveDate() : session.MatchDate();
  // Stores the new date and compares the old one in a single step. With 6 stored and 7 now the
  // first call says yes, and a second one at 7 says no.
  return std::exchange(chip->layerDecreasedDate, now) != now;
}
