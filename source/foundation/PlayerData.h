#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/DateTime.h"
#include "engine/JsonText.h"
#include "engine/OrderedMap.h"
#include "foundation/ClaimNote.h"
#include "foundation/CustomData.h"
#include "foundation/KnownWrites.h"
#include "foundation/PrivateData.h"
#include "foundation/PublicData.h"
#include "foundation/RegularData.h"
#include "foundation/SocialData.h"

class Fields;

// All that is known of a player. SaveManager keeps the one live record; every feature reads and
// changes its members directly and then asks for a save. Members outside the three parts stay on
// this device; those of the parts are mirrored in the cloud, under the keys that Describe gives them.
struct PlayerData {
  // --- Settings of this device
  bool skipTutorial = false;
  bool muteSound = false;
  bool muteMusic = false;
  bool isWindowed = false;
  bool disableCustomCursor = false;
  std::string currentLanguage;

  // --- What the cloud has not got yet
  OrderedMap<std::string, std::string> pendingRawDataToSave;  // of older records: JSON texts by path
  OrderedMap<std::string, JsonText> pendingDataToSave;        // values by path
  KnownWrites knownWrites;
  Works works;                    // that this record has
  std::string obeyedWrite;        // the last one in the cloud when the operators' copy was taken over
  std::vector<ClaimNote> claims;  // of all who played here
  std::string device;             // as the records of those players call it
  std::vector<LoginCustomData> pendingLoginCustomDatas;
  std::vector<PaymentCustomData> pendingPaymentCustomDatas;
  std::vector<FreeCurrencyCustomData> pendingFreeCurrencyCustomDatas;
  std::vector<GameActionCustomData> pendingGameActionCustomDatas;
  std::string lastBackendId;                  // the account to which this record belongs; none before the first
  std::vector<std::string> formerBackendIds;  // those to which it belonged before: they are the same player's

  // --- What the store doesn't know yet
  std::vector<std::string> recordedOrders;  // of purchases, whoever plays now; until they are confirmed

  // --- Levels and sessions
  bool hasBegunLevel = false;  // it is paid, and neither won nor given up
  int consecutiveFailCount = 0;
  std::vector<int> weeklyEventFailCount;  // for each level of the weekend
  int todayTotalSession = 0;
  DateTime lastShowInterstitial;
  std::int64_t addedTime = 0;  // minutes that a developer put the server's clock forward

  // --- Windows to be shown once
  bool nameChangeOffered = false;  // carried
  int needToShowLoginInfo = 0;     // 1 account linked, 2 account was linked already, 3 the session was lost
  bool hasShowSubmissionStarted = false;
  bool hasShowSubmissionReminder = false;
  bool hasShowStartVoting = false;
  bool hasShowStartClaimResult = false;
  std::vector<RegularData> latePrizes;  // they were paid

  // --- Downloads of free decoration
  std::vector<std::string> freeDecorDownloadedId;      // of older records
  std::vector<std::string> freeDecorLatestDownloadId;  // of older records
  OrderedMap<std::string, bool> freeDecorDownloadIdDict;
  DateTime freeDecorLatestUpdateTimeStamp;
  DateTime freeDecorVisitUploadTime;

  PrivateData privateData;
  PublicData publicData;
  SocialData socialData;

  void Describe(Fields& f);
};
