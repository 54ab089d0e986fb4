#include "shell/account/RecordChoice.h"

// Another device may have played on with this account. If both are the same, the copy has all that this record has,
// unless some of it waits to be sent; and what another device has written last counts, since much of what a game does
// by itself makes no record newer.
RecordChoice::Winner RecordChoice::Decide() const {
  if (privatePart == Part::Missing && publicPart == Part::Missing) return Winner::Device;
  const std::partial_ordering order = works == 0 ? here <=> there : works;
  const bool isForeign = owner == Owner::Another || isOrdered,
             isDamaged = privatePart == Part::Damaged || publicPart == Part::Damaged;
  if (!isForeign && order > 0) return Winner::Device;
  const bool isInDoubt = owner == Owner::Nobody || (prefersCloud && !isWaiting);
  if (!isForeign && order == 0 && !isInDoubt && (isKnown || isPlaying || isDamaged)) return Winner::Device;
  if (isDamaged) return Winner::Nobody;
  return isForeign || order <= 0 ? Winner::Cloud : Winner::Open;
}
