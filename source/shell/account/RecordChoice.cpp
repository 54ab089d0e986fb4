#include "shell/account/RecordChoice.h"

RecordChoice::Winner RecordChoice::Decide() const {
  if (privatePart == Part::Missing && publicPart == Part::Missing) return Winner::Device;
  if (!ShallTakeCopy()) return Winner::Device;
  const bool isDamaged = privatePart == Part::Damaged || publicPart == Part::Damaged;
  return isDamaged ? Winner::Nobody : Winner::Cloud;
}

// Another device may have played on with this account. If both are the same, the copy has all that this record
// has, unless some of it waits to be sent.
bool RecordChoice::ShallTakeCopy() const {
  if (owner == Owner::Another || isOrdered || there > here) return true;
  return there == here && (owner == Owner::Nobody || (prefersCloud && !isWaiting));
}
