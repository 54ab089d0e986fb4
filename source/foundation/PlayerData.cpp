/*
 * Binds the player's whole record to the keys under which it is stored, with the private, public
 * and social parts nested inside it. The keys are texts apart from the members' names, so a member
 * can be renamed freely, but a changed key no longer finds what older records hold under it.
 */
#include "foundation/PlayerData.h"

#include "engine/Fields.h"

void PlayerData::Describe(Fields& f) {
  f("skipTutorial", skipTutorial)("muteSound", muteSound)("muteMusic", muteMusic)("isWindowed", isWindowed);
  f("disableCustomCursor", disableCustomCursor)("nameChangeOffered", nameChangeOffered);
  f("hasBegunLevel", hasBegunLevel)("latePrizes", latePrizes);
  f("consecutiveFailCount", consecutiveFailCount)("pendingRawDataToSave", pendingRawDataToSave);
  f("pendingDataToSave", pendingDataToSave)("pendingLoginCustomDatas", pendingLoginCustomDatas);
  f("pendingPaymentCustomDatas", pendingPaymentCustomDatas);
  f("pendingFreeCurrencyCustomDatas", pendingFreeCurrencyCustomDatas);
  f("pendingGameActionCustomDatas", pendingGameActionCustomDatas)("lastBackendId", lastBackendId);
  f("formerBackendIds", formerBackendIds);
  f("recordedOrders", recordedOrders)("claims", claims)("device", device)("knownWrites", knownWrites);
  f("works", works);
  f("obeyedWrite", obeyedWrite);
  f("lastShowInterstitial", lastShowInterstitial)("needToShowLoginInfo", needToShowLoginInfo);
  f("weeklyEventFailCount", weeklyEventFailCount)("todayTotalSession", todayTotalSession);
  f("currentLanguage", currentLanguage)("addedTime", addedTime)("freeDecorDownloadedId", freeDecorDownloadedId);
  f("freeDecorLatestDownloadId", freeDecorLatestDownloadId)("freeDecorDownloadIdDict", freeDecorDownloadIdDict);
  f("freeDecorLatestUpdateTimeStamp", freeDecorLatestUpdateTimeStamp);
  f("freeDecorVisitUploadTime", freeDecorVisitUploadTime)("hasShowSubmissionStarted", hasShowSubmissionStarted);
  f("hasShowSubmissionReminder", hasShowSubmissionReminder)("hasShowStartVoting", hasShowStartVoting);
  // Each part describes itself under its own object, so totalCoins lies under "e" inside
  // "private". Keys therefore have to be unique only within one part.
  f("hasShowStartClaimResult", hasShowStartClaimResult)("private", privateData)("public", publicData);
  f("social", socialData);
}
