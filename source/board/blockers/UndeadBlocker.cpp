#include "board/blockers/UndeadBlocker.h"

#include "engine/Classes.h"
#include "engine/Fields.h"

static const Registered<UndeadBlocker> registered;

void UndeadBlocker::Describe(Fields& f) {
  IBlock::Describe(f);
  SharedFloor::Describe(f);
}
