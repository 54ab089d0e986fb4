#include "shell/account/RecordChoice.h"

// Of two that are as far, what another device has written last counts: much of what a game does by itself makes no
// record newer.
RecordChoice::Winner RecordChoice::Decide() const {
  if (privatePart == Part::Missing && publicPart == Part::Missing) return Winner::Device;
  const bool isDamaged = privatePart == Part::Damaged || publicPart == Part::Damaged;
  if (ShallTakeCopy()) return isDamaged ? Winner::Nobody : Winner::Cloud;
  return there == here && !isKnown && !isPlaying && !isDamaged ? Winner::Cloud : Winner::Device;
}

// Another device may have played on with this account. If both are the same, the copy has all that this record
// has, unless some of it waits to be sent.
bool RecordChoice::ShallTakeCopy() const {
  if (owner == Owner::Another || isOrdered || there > here) return true;
  return there == here && (owner == Owner::Nobody || (prefersCloud && !isWaiting));
}
