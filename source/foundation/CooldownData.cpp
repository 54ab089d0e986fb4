/*
 * Maps a cooldown to one-letter keys, its start as milliseconds.
 */
#include "foundation/CooldownData.h"

#include "engine/Fields.h"
#include "engine/Json.h"

void CooldownData::Describe(Fields& f) { f("a", id)("b", startDate, Json::milliseconds)("c", duration); }
