/*
 * Adds up the pieces of all live blockers equal to this one and announces the total under the
 * object's name: stacks of 3 and 1 give 4.
 */
#include "board/blockers/CountedPieces.h"

#include "board/ISlotContent.h"
#include "board/Project.h"

int CountedPieces::PiecesOnBoard() const {
  // A class that derives from this must also be an ISlotContent, or the cast throws.
  const auto& self = dynamic_cast<const ISlotContent&>(*this);
  int pieces = 0;
  for (const auto* one : ILiveContent::GetAll<CountedPieces>(
           [&self](CountedPieces* other) { return self.EqualContent(dynamic_cast<const ISlotContent*>(other)); }))
    pieces += one->Pieces();
  return pieces;
}

void CountedPieces::AnnouncePieces() const {
  Project::onChipDestroyLayer(PiecesOnBoard(), dynamic_cast<const ISlotContent&>(*this).object->name);
}
