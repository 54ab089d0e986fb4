/*
 * Maps the event progress in the player's record to one-letter keys. Stored records are read back
 * by these letters, so giving a letter to another member would misread them.
 */
#include "foundation/EventRecords.h"

#include "engine/Fields.h"
#include "engine/Json.h"

void SeasonalProgress::Describe(Fields& f) {
  f("a", vivuzuDediduSeasonalResetDate, Json::milliseconds);
  f("b", divevidUzaziruvuSeasonalResetDate, Json::milliseconds);
  // The letters jump from "b" to "f"; they needn't be consecutive, only distinct within one
  // struct.
  f("f", vivuzuDediduSeasonalClaimed)("g", divevidUzaziruvuSeasonalClaimed);
}

void WeeklyEventProgress::Describe(Fields& f) {
  f("a", currentLevel)("b", hasUnclaimedReward)("c", eventID)("d", currentBypass);
  f("e", lastTimeCharged, Json::milliseconds)("f", rewardClaimed)("g", lastByPassOnHold)("h", iapPurchaseCount);
  f("i", resetDate, Json::milliseconds);
}

void AnnouncementProgress::Describe(Fields& f) {
  f("a", lastCheckId)("b", alreadyShow)("c", lastShow, Json::milliseconds);
}

void RacePoints::Describe(Fields& f) { f("a", row)("b", points); }

void FortuneWheelData::Describe(Fields& f) {
  // lastSpin is already a number of milliseconds, so it needs no conversion.
  f("a", claimCount)("b", lastSpin)("c", todayRewards)("d", hasWatchedAds)("e", won);
}
