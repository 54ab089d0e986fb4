/*
 * Names the fields under which a claimed prize is noted.
 */
#include "foundation/ClaimNote.h"

#include "engine/Fields.h"

void ClaimNote::Describe(Fields& f) {
  f("id", id)("player", player)("kind", kind)("mark", mark)("values", values)("details", details)("number", number);
}
