/*
 * Joins the fields of its two bases, the block's before the floor's.
 */
#include "board/blockers/UndeadBlocker.h"

#include "engine/Classes.h"
#include "engine/Fields.h"

template struct Registered<UndeadBlocker>;

void UndeadBlocker::Describe(Fields& f) {
  IBlock::Describe(f);
  SharedFloor::Describe(f);
}
