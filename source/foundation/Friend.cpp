/*
 * Maps a friend to one-letter keys, skipping "e"; Id is left out, being the entry's key.
 */
#include "foundation/Friend.h"

#include "engine/Fields.h"

void Friend::Describe(Fields& f) {
  f("a", name)("b", lastAskLives)("c", lastSendLives)("d", friendSince)("f", level)("g", facebookId);
  f("h", lastUpdateProfile)("i", challengeLevel)("j", currentVersion)("k", hasClaimedReferralReward);
  f("l", isInvited)("m", isInviter)("n", profileFaceName);
}
