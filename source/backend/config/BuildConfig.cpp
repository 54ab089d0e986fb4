/*
 * Lists the build's fields under their names for the Fields object passed in.
 */
#include "backend/config/BuildConfig.h"

#include "engine/Fields.h"

void BuildConfig::Describe(Fields& f) {
  f("levelCount", levelCount)("targetPlatform", targetPlatform)("type", type);
  f("tournamentLevelLimit", tournamentLevelLimit)("commitID", commitID);
}
