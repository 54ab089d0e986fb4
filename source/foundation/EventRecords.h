#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "engine/DateTime.h"

class Fields;

// What the player's record keeps of the events.

enum class SeasonalType { Christmas, Halloween, Thanksgiving, Valentine };

struct SeasonalProgress {
  DateTime vivuzuDediduSeasonalResetDate;
  DateTime divevidUzaziruvuSeasonalResetDate;
  bool vivuzuDediduSeasonalClaimed = false;
  bool divevidUzaziruvuSeasonalClaimed = false;

  void Describe(Fields& f);
};

struct WeeklyEventProgress {
  int currentLevel = 0;  // levels won this weekend; the next one to play
  bool hasUnclaimedReward = false;
  int eventID = 0;
  int currentBypass = 0;
  DateTime lastTimeCharged;
  std::vector<bool> rewardClaimed;  // for each tier
  bool lastByPassOnHold = false;
  int iapPurchaseCount = 0;
  DateTime resetDate;

  void Describe(Fields& f);
};

struct AnnouncementProgress {
  int lastCheckId = 0;
  bool alreadyShow = false;
  DateTime lastShow;

  void Describe(Fields& f);
};

// The player's points in a race. They count as the record's, so no connection, kill or change of device loses them.
struct RacePoints {
  std::string row;  // where they stand in the cloud
  int points = 0;

  void Describe(Fields& f);
};

struct FortuneWheelData {
  int claimCount = 0;         // spins towards the box
  std::int64_t lastSpin = 0;  // milliseconds since 1970
  std::vector<std::string> todayRewards;
  bool hasWatchedAds = false;
  std::string won;  // while the wheel turns to it

  DateTime LastSpin() const { return DateTime::FromUnixMilliseconds(lastSpin); }
  void SetLastSpin(DateTime date) { lastSpin = date.UnixMilliseconds(); }
  void Describe(Fields& f);
};
