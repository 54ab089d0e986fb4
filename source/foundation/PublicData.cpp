/*
 * Pairs each member of the public record with its short key, the two dates in milliseconds;
 * whatever walks the record through Fields depends on these pairs.
 */
#include "foundation/PublicData.h"

#include "engine/Fields.h"
#include "engine/Json.h"

void PublicData::Describe(Fields& f) {
  f("a", playerName)("b", currentLevelPlayed)("c", roomUnlocked)("d", lastTimePlayed, Json::milliseconds);
  f("e", currentRoom)("g", socialId)("h", tournamentParticipated)("i", country)("j", currentRoomFreeDecor);
  f("fd", hasUploadedFreeDecor)("fe", hasSubmitFreeDecorVoting)("t", teamId)("l", currentLeague);
  f("m", firstDayPlayed, Json::milliseconds)("n", tournamentWinningCounts)("o", profileFaceName);
}
