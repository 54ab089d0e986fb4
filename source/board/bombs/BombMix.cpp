/*
 * Lists the row's three references under their field names for the Fields visitor.
 */
#include "board/bombs/BombMix.h"

#include "board/IChip.h"
#include "board/bombs/IChipMix.h"
#include "engine/Fields.h"

void BombMix::Describe(Fields& f) { f("firstBomb", firstBomb)("secondBomb", secondBomb)("mix", mix); }

