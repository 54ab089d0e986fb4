/*
 * Binds the private part of the record to the short keys that saves and the cloud share. A field's
 * third argument, where there is one, chooses the form in which its value is written and read:
 * dates mostly take Json::milliseconds, and one map of flags takes a type of its own that accepts
 * two forms. A member left out of Describe would stay in memory only and be lost with the next
 * load.
 */
#include "foundation/PrivateData.h"

#include "engine/Fields.h"
#include "engine/Json.h"

namespace {

// The cloud gives flags by number back as a list or, from older versions, as a text that holds them.
class FlagsByNumber final : public types::Plain<OrderedMap<std::string, bool>, ScalarType> {
 public:
  // Declares the value as JSON, since a map has no single number or text to stand for it.
  FlagsByNumber() : Plain(Kind::Json) {}
  // Writes the map itself and not the text form, so flags that were read from a text leave in the
  // newer form with the next write.
  std::string Write(const void* value) const override { return Json::Write(Value(value)); }
  bool Read(void* value, std::string_view json) const override {
    std::string text;
    // A leading quote marks the text form, which is unpacked once: "{\"3\":true}" becomes
    // {"3":true}. An empty result from Json::Read means success; if unpacking fails, json keeps
    // the original for the read below. The view then points into text, which is why text is
    // declared outside the condition and lives until the end.
    if (json.starts_with('"') && Json::Read(json, text).empty()) json = text;
    // This last read alone decides the answer, whichever form came in.
    return Json::Read(json, Value(value)).empty();
  }
};
// One constant object serves every call of Describe, as the map to read or write comes in by
// pointer.
const FlagsByNumber flagsByNumber;

}  // namespace

// The keys are what the cloud and old saves know, so an existing one has to stay with its member.
// They aren't in strict order ("mc" stands between "df" and "ea"), so look through the whole list
// before giving a new member a key.
void PrivateData::Describe(Fields& f) {
  f("a", alreadyShowReviewAppWindow)("b", moneySpent)("c", adsViewed)("d", gameVersion)("e", totalCoins);
  f("f", totalGems)("g", totalStars)("h", starBoxProgress)("i", boxTargetLevel)("k", tournamentWinningCounts);
  f("o", purchasedIAPs)("p", limitAdsBonusCounter)("q", prestigePoint)("r", prestigeRewardClaimed)("s", decorItemLevel);
  f("t", decorItemBought)("u", decorBoughtOrder)("v", decorItemUnlocked)("w", decorCategoryUnlocked);
  f("x", dialogueShowed)("y", currentAmulet)("z", achievementCounter)("aa", achievementState)("ab", cooldowns);
  f("ac", lastClosedApp, Json::milliseconds)("ad", firstDayPlayed, Json::milliseconds)("ae", totalActiveDaysPlayed);
  f("af", lastTimeLivesChanged, Json::milliseconds)("ag", lives)("ai", lastSavedDate, Json::milliseconds);
  f("aj", fortuneWheelData)("ak", infiniteLife, Json::milliseconds)("al", lastDailyBonusShowed, Json::milliseconds);
  f("am", appReviewed)("an", noAdsStatus)("ao", infiniteLifeStart, Json::milliseconds)("ap", currentChallengingLevel);
  f("aq", specialOffers)("ar", energyDepletedCount)("as", backupIndexToSave)("at", appLastInactive, Json::milliseconds);
  f("au", hasLikedPage)("av", lastMaxLevelReached)("aw", friendsGemReward)("ax", weeklyEventProgress);
  f("ay", totalLoginDays)("az", lastDayLoginBonusClaimed)("ba", lastIndexLoginBonusClaimed)("bb", treasureChestOffer);
  f("bc", lastLoginBonusIncrease, Json::milliseconds)("bd", completedEventID)("be", dontShowMaxLevelNotif);
  f("bf", activeCashbackPromo)("bg", vivuzuDediduStep)("bh", divevidUzaziruvuStep);
  f("bi", vivuzuDediduResetDate, Json::milliseconds)("bj", divevidUzaziruvuResetDate, Json::milliseconds);
  f("bk", questStatus)("bl", levelofthedayLoseCounter)("bm", levelofthedayID)("bn", cashbackPromoOffer);
  f("bo", levelofthedayHasPlayedGame)("bp", levelofthedayComplete)("bq", currentQuestId);
  f("br", levelofthedayTierRewards)("bs", levelofthedayStartEventDate, Json::milliseconds);
  f("bt", movesCollectorCurrentMovesCount)("bu", movesCollectorID)("bv", movesCollectorClaim);
  f("bw", movesCollectorResetDate, Json::milliseconds)("by", announcementProgress)("bz", unconsumedIAP);
  f("ca", completeSurvey)("cb", levelOfTheDayConsecutiveWin)("cc", forceLoadFromBackend)("cd", totalSeasonalCurrency);
  f("ce", seasonalProgress)("cf", lastEnterSeasonDecorRoom)("cg", hasBuySeasonalFirstPack)("ch", oneShotFailed);
  f("ci", oneShotCount)("cj", currentLeague)("ck", showTournamentPopUp)("cl", currentActiveSeasonalId);
  f("cm", movesCollectorClaimList)("cn", lastTeamChatKey)("da", allDecorPrestigeClaimed)("db", freeDecorSaveDatas);
  f("dc", totalAvailableFreeDecorInventory)("dd", isFreeDecorRoom)("de", currentVotingId)("df", hasVote);
  f("mc", dailyRewards)("ea", boosterShopProgress)("ec", canShowSeasonalEndedAnnouncement)("ed", totalPoints);
  f("ee", lastTimeClaimCalendarEvent, Json::milliseconds)("ef", calendarEventRewardClaimed);
  f("eg", hasReceivedDefaultValuePoints)("eh", pendingBypass)("ei", miniTournamentJoined)("ej", claimedLeaderboardID);
  // The flags of the free items need their own type here because records may hold them as a text;
  // the plain booleans beside them do not.
  f("ek", hasSeenFreeDecorTutorial)("el", hasBoughtFreeDecorFirstItem)("em", hasBoughtFreeDecorFreeItem, flagsByNumber);
  f("en", timeToShowFreeDecorPromo, Json::milliseconds)("eo", voteCountToday)("ep", submissionCountToday);
  f("eq", hasSeenDesignContestHelp)("er", lastTimeClaimCalendarEventBonusAds)("es", firstTimeUnlockVivuzuDedidu);
  f("et", firstTimeUnlockDivevidUzaziruvu)("eu", firstTimeUnlockMovesCollector)("ev", firstTimeUnlockWeeklyEvent);
  f("ew", firstTimeUnlockTournament)("ex", firstTimeUnlockLOTD)("ey", firstTimeUnlockMiniTournament);
  f("ez", firstTimeUnlockLeaderboard)("fa", firstTimeUnlockTeam)("fb", hasSeenWTournamentTutorial);
  f("fc", notFirstTimeEnterTitleScene)("fd", notFirstTimeClickPlay)("fe", showWConnectInfoCount)("ff", onboardingCheck);
  f("fg", luckyDeal1EndDate, Json::milliseconds)("fh", normalLevelLuckyDeal1LastShow);
  // The end of the second deal is stored in the default form of a date, while its start, under
  // "gg", takes milliseconds. Each must be read in the form in which it was written.
  f("fi", challengeLevelLuckyDeal1LastShow)("fj", luckyDeal2EndDate)("fn", doneProfileTutorial);
  f("fo", changeProfilePictureTooltipShowedCount)("fp", completeOnboardingDate, Json::milliseconds);
  f("fq", trackLevelCounter)("fr", levelFirstPurchaseIAP)("fs", lastTimeTrackLevelReachedDate, Json::milliseconds);
  f("ft", taskData)("fu", infiniteDrillEndDate, Json::milliseconds)("fv", infiniteBombEndDate, Json::milliseconds);
  f("fw", infiniteBatteryEndDate, Json::milliseconds)("ga", announcementProgressDict)("gb", hasShowedLoyaltyIntro);
  f("gc", infiniteDrillStartDate, Json::milliseconds)("gd", infiniteBombStartDate, Json::milliseconds);
  f("ge", infiniteBatteryStartDate, Json::milliseconds)("gf", luckyDeal1StartDate, Json::milliseconds);
  f("gg", luckyDeal2StartDate, Json::milliseconds)("gh", paidClaims)("gi", hasForeignBalance);
  // The seconds in movedPeriods go by place in the table of Periods.cpp: 0 is infiniteLife and 5
  // is the second lucky deal. They are stored with the dates so that a moved period can still be
  // put back after a restart. Another order of that table would apply stored seconds to the wrong
  // period.
  f("gj", lastWrite)("gk", paidPrizes)("gl", hasLeftOutInfiniteLife)("gm", movedPeriods);
  // EndEvents waits for a day to pass after eventsAheadSince, so the date has to outlast a
  // restart, or the wait would begin anew each time.
  f("gn", hasFirstFurniture)("gr", racePoints)("gs", awaitedDesignGift)("gt", eventsAheadSince, Json::milliseconds);
  f("gu", owedFurniture);
  f("lvid", lastVotedContestId)("rr", tavissaRewardIdx)("rrrd", tavissaRewardResetDate, Json::milliseconds);
  f("rrcc", tavissaRewardClaimCount)("rrctr", tavissaClickThroughLinks)("ps", pointSpent);
  f("py", forceClearFreeDecorDownloadList)("pz", tavissaOfferLimit)("za", hasShowSurveyOffer);
  f("zb", daysPlayedFirstPurchase)("zc", monthlyPassOffers)("zd", currentNormalLvlSpending);
  f("ze", temporaryNoAdsEndDate, Json::milliseconds)("zf", shouldReportCustomAnalytics);
  f("zg", hasSentFirstSpendAnalytics)("zh", totalAdsViewed)("afa", attributionData)("zzz", fixDataToggleList);
}
