#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/DateTime.h"
#include "engine/JsonText.h"
#include "engine/OrderedMap.h"
#include "foundation/AttributionData.h"
#include "foundation/CooldownData.h"
#include "foundation/EventRecords.h"
#include "foundation/FreeDecorSaveData.h"
#include "foundation/ShopRecords.h"
#include "foundation/TaskData.h"

class Fields;

// The part of the player's record that only its owner reads. First values are those of a new
// player. An optional record is absent until its feature is first used. Members marked "carried"
// are kept for other versions of the game and read by nothing here.
struct PrivateData {
  // --- Currencies, purchases and adverts
  double totalCoins = 55;
  int totalGems = 0;
  bool hasForeignBalance = false;  // coins or gems were changed past the game
  int totalPoints = 0;
  bool hasReceivedDefaultValuePoints = false;
  int pointSpent = 0;
  int totalSeasonalCurrency = 0;
  float moneySpent = 0;  // real money
  std::vector<IAPPurchaseData> purchasedIAPs;
  std::vector<std::string> unconsumedIAP;   // paid for and not yet granted
  std::vector<std::string> paidClaims;      // the last ones
  OrderedMap<std::string, int> paidPrizes;  // how many each device has paid into this record
  int levelFirstPurchaseIAP = 0;
  int daysPlayedFirstPurchase = 0;
  bool noAdsStatus = false;
  DateTime temporaryNoAdsEndDate;
  int adsViewed = 0;
  int totalAdsViewed = 0;
  std::vector<int> limitAdsBonusCounter;      // rewarded adverts of today, by AdsTarget
  std::vector<int> currentNormalLvlSpending;  // by LevelSpendingType

  // --- Lives and boosters
  int lives = 5;
  DateTime lastTimeLivesChanged;
  DateTime infiniteLife;  // end of the period
  DateTime infiniteLifeStart;
  bool hasLeftOutInfiniteLife = false;  // from the wait for the next life, after its end
  int energyDepletedCount = 0;
  std::vector<int> currentAmulet;  // owned boosters, by AmuletID
  DateTime infiniteDrillStartDate, infiniteDrillEndDate;
  DateTime infiniteBombStartDate, infiniteBombEndDate;
  DateTime infiniteBatteryStartDate, infiniteBatteryEndDate;
  std::vector<double> movedPeriods;  // by how many seconds their starts came forward, as Periods.cpp lists them
  int pendingBypass = 0;

  // --- Progress in levels
  int currentChallengingLevel = 0;
  int lastMaxLevelReached = 0;
  bool dontShowMaxLevelNotif = false;
  int totalStars = 0;
  int starBoxProgress = 0;
  int boxTargetLevel = 0;
  std::vector<bool> dialogueShowed;
  std::vector<int> completedEventID;

  // --- Rooms: outer lists go by room, inner ones by category of furniture
  std::vector<std::vector<int>> decorItemLevel;  // the variant shown, -1 for none
  std::vector<std::vector<int>> decorItemBought;
  std::vector<std::vector<int>> decorBoughtOrder;
  std::vector<std::vector<int>> decorItemUnlocked;
  std::vector<std::vector<bool>> decorCategoryUnlocked;
  std::vector<int> prestigePoint;
  std::vector<std::vector<bool>> prestigeRewardClaimed;  // inner lists go by reward
  std::vector<bool> allDecorPrestigeClaimed;
  int lastEnterSeasonDecorRoom = -1;

  // --- Tutorials and first times
  std::vector<std::string> onboardingCheck;
  DateTime completeOnboardingDate;
  bool notFirstTimeEnterTitleScene = false;
  bool notFirstTimeClickPlay = false;
  bool firstTimeUnlockVivuzuDedidu = true;
  bool firstTimeUnlockDivevidUzaziruvu = true;
  bool firstTimeUnlockMovesCollector = true;
  bool firstTimeUnlockWeeklyEvent = true;
  bool firstTimeUnlockTournament = true;
  bool firstTimeUnlockLOTD = true;
  bool firstTimeUnlockMiniTournament = true;
  bool firstTimeUnlockLeaderboard = true;
  bool firstTimeUnlockTeam = true;
  bool hasSeenWTournamentTutorial = false;
  bool doneProfileTutorial = false;
  int changeProfilePictureTooltipShowedCount = 0;
  bool hasSeenFreeDecorTutorial = false;
  bool hasSeenDesignContestHelp = false;
  bool hasShowedLoyaltyIntro = false;
  int showWConnectInfoCount = 0;  // carried

  // --- Events and daily features
  int vivuzuDediduStep = 0;
  int divevidUzaziruvuStep = 0;
  DateTime vivuzuDediduResetDate;
  DateTime divevidUzaziruvuResetDate;
  int questStatus = 0;
  int currentQuestId = 0;  // carried
  int levelofthedayLoseCounter = 0;
  int levelofthedayID = 0;  // carried
  bool levelofthedayHasPlayedGame = false;
  bool levelofthedayComplete = false;
  int levelofthedayTierRewards = 0;
  DateTime levelofthedayStartEventDate;
  int levelOfTheDayConsecutiveWin = 0;
  int movesCollectorCurrentMovesCount = 0;
  int movesCollectorID = 0;          // carried
  bool movesCollectorClaim = false;  // carried
  DateTime movesCollectorResetDate;
  std::vector<bool> movesCollectorClaimList;
  bool oneShotFailed = false;
  int oneShotCount = 0;
  std::optional<WeeklyEventProgress> weeklyEventProgress;
  OrderedMap<SeasonalType, SeasonalProgress> seasonalProgress;
  std::string currentActiveSeasonalId;
  bool hasBuySeasonalFirstPack = false;
  bool canShowSeasonalEndedAnnouncement = false;
  DateTime lastTimeClaimCalendarEvent;
  std::vector<bool> calendarEventRewardClaimed;
  DateTime lastTimeClaimCalendarEventBonusAds;
  OrderedMap<std::string, DailyRewardItem> dailyRewards;
  int totalLoginDays = 0;
  int lastDayLoginBonusClaimed = 0;
  int lastIndexLoginBonusClaimed = 0;
  DateTime lastLoginBonusIncrease;
  DateTime lastDailyBonusShowed;
  FortuneWheelData fortuneWheelData;
  std::optional<AnnouncementProgress> announcementProgress;  // carried
  OrderedMap<std::string, AnnouncementProgress> announcementProgressDict;
  std::optional<TaskData> taskData;
  DateTime eventsAheadSince;  // when the end of one was first found further ahead than it can be
  std::vector<CooldownData> cooldowns;

  // --- Offers and shop
  std::vector<SpecialOffer> specialOffers;
  std::vector<SpecialOffer> monthlyPassOffers;
  std::vector<TreasureChestOffer> treasureChestOffer;
  std::vector<CashbackPromoData> cashbackPromoOffer;
  std::optional<CashbackPromoData> activeCashbackPromo;  // of older records; moves into the list
  BoosterShopProgress boosterShopProgress;
  DateTime luckyDeal1StartDate, luckyDeal1EndDate;
  int normalLevelLuckyDeal1LastShow = 0;
  int challengeLevelLuckyDeal1LastShow = 0;
  DateTime luckyDeal2StartDate, luckyDeal2EndDate;

  // --- Tournaments, leaderboards and teams
  std::shared_ptr<std::vector<int>> tournamentWinningCounts;  // by place; always there after the load
  std::string currentLeague;
  bool showTournamentPopUp = true;
  std::string miniTournamentJoined;
  std::optional<RacePoints> racePoints;  // of the race for which a level was won last
  std::vector<std::string> claimedLeaderboardID;
  std::string lastTeamChatKey;
  bool friendsGemReward = false;
  std::vector<std::string> fixDataToggleList;  // repairs of old records that were made already

  // --- Free decoration and its contest
  std::vector<FreeDecorSaveData> freeDecorSaveDatas;
  std::vector<std::string> owedFurniture;  // rewards that came before the catalogue
  int totalAvailableFreeDecorInventory = 25;
  bool isFreeDecorRoom = false;
  std::string currentVotingId;
  std::string awaitedDesignGift;  // for the first design, from when it's sent until the cloud is known to have it
  bool hasVote = false;           // carried
  bool hasBoughtFreeDecorFirstItem = false;
  bool hasFirstFurniture = false;
  OrderedMap<std::string, bool> hasBoughtFreeDecorFreeItem;  // by number of the category
  DateTime timeToShowFreeDecorPromo;
  int voteCountToday = 0;
  int submissionCountToday = 0;
  std::string lastVotedContestId;
  bool forceClearFreeDecorDownloadList = false;

  // --- Account, cloud and reports
  std::string gameVersion;
  DateTime lastSavedDate;  // when the player last did something, by which the newer of two is known that are as far
  JsonText lastWrite;      // to the cloud: its name, and those that it may follow (KnownWrites.h)
  bool forceLoadFromBackend = false;
  int backupIndexToSave = 0;
  DateTime firstDayPlayed;  // of older records; PublicData has it now
  bool shouldReportCustomAnalytics = false;
  bool hasSentFirstSpendAnalytics = false;  // carried
  std::optional<AttributionData> attributionData;
  int trackLevelCounter = 0;
  DateTime lastTimeTrackLevelReachedDate;
  bool alreadyShowReviewAppWindow = false;
  bool appReviewed = false;
  bool hasLikedPage = false;
  bool completeSurvey = false;
  bool hasShowSurveyOffer = false;      // carried
  std::vector<int> achievementCounter;  // carried
  std::vector<int> achievementState;
  DateTime lastClosedApp;         // carried
  DateTime appLastInactive;       // carried
  int totalActiveDaysPlayed = 0;  // carried
  int tavissaRewardIdx = 0;
  DateTime tavissaRewardResetDate;
  int tavissaRewardClaimCount = 0;
  std::vector<std::string> tavissaClickThroughLinks;
  int tavissaOfferLimit = 0;

  void Describe(Fields& f);
};
