/*
 * Names the fields of a praise entry for Fields.
 */
#include "session/view/ScoreBonus.h"

#include "engine/Fields.h"

void ScoreBonus::Describe(Fields& f) { f("name", name)("text", text)("clip", clip); }
