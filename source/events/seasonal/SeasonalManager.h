#pragma once

#include <array>
#include <optional>
#include <string>
#include <string_view>

#include "backend/cloud/Failure.h"
#include "backend/cloud/Snapshot.h"
#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/DateTime.h"
#include "events/RemoteEventData.h"
#include "foundation/EventRecords.h"

struct ClientRoomDataRow;
struct RegularData;

// What the operators set for a season.
struct SeasonalData {
  SeasonalType seasonType = SeasonalType::Christmas;
  std::string spriteName;  // of the season's coupon
  DateTime startDate;
  DateTime endDate;
  EventVersions minVersion;

  void Describe(Fields& f);
};

// The season: for some days a room is open that can't be had at any other time. It's paid with coupons, which
// won levels and many events give meanwhile. All questions are asked of the clock, so a season begins and ends
// while somebody plays.
//
// The cloud announces it (cloud/functions/Seasons.cpp). Who comes home then joins it with an empty purse, and its room
// gives its gifts anew. After its end nothing is sold there (DecorManager::IsRoomForSale), and nobody stays in a room
// that isn't finished.
class SeasonalManager final : public Component {
 public:
  static constexpr int LEVEL_TO_UNLOCK = 30;
  static constexpr int ROOM = 12;

  // --- Coupons that others add to their rewards while the season is active
  static constexpr std::array WEEKLY_EVENT_REWARD{10, 20, 30};  // by tier
  static constexpr int STAR_BOX_REWARD = 10;
  static constexpr int MONDAY_FUNDAY_REWARD = 30;
  static constexpr int WHOOPEE_WEDNESDAY_REWARD = 30;
  static constexpr int LOTD_REWARD = 30;
  static constexpr int MOVES_COLLECTOR_REWARD = 30;
  static RegularData LOTDRewardData();
  static RegularData movesCollectorRewardData();

  // --- The season. Its data may be there before it begins and after its end; none without one.
  std::optional<SeasonalData> seasonalData;
  SeasonalType currentSeasonType = SeasonalType::Christmas;
  // It runs, for whoever has this version of the game.
  bool isAnySeasonAvailable() const;
  // It runs, and this player takes part.
  bool isActive() const;
  // The same at that moment: what was earned within the season may be taken after its end.
  bool WasActive(DateTime moment) const;
  bool hasUnlocked() const;
  bool isLastThreeDays() const;
  double CountdownTime() const;  // seconds to the start
  double TimeLeft() const;       // seconds to the end
  // What comes next: "Starts in 12h", "Ends in 3d".
  std::string CountdownText() const;
  // This version of the game knows all that the season needs. False without one.
  bool IsNewEnough() const;
  // The season's room; none while its table isn't loaded.
  const ClientRoomDataRow* currentSeasonDataRow() const;

  // --- The announcement: once a run until the season's end, once more after it
  bool shouldShowAnnouncement() const;
  bool hasShowAnnouncement = false;

  // --- After it. A finished room stays the player's. Another one is left for the last room that is open, also by who
  // looks at the own room just now; false when there was nothing to leave.
  static bool LeaveRoom();
  // The same for whoever comes home after the end was told, and closed that window in another way.
  void LeaveRoomWhenOver() const;

  // --- Coupons of the quests "monday" (booster jars) and "whoopee" (cookies), once a day
  bool IsActiveAndCanClaim(std::string_view quest);
  bool TryClaimReward(std::string_view quest, bool useAnim);

  // --- Coupons of levels
  // The running level began within the season: whoever wins it has its coupons, also when the season ends meanwhile.
  bool hasLevelBegun = false;
  bool PaysLevel() const { return hasLevelBegun || isAnySeasonAvailable(); }
  // The level was won: its bombs bring coupons. Tells how many. As long as nobody knows whether there is a season they
  // are kept.
  int AddVoucherFromDestroyedBooster();

  // --- Start
  // Asks the cloud; does nothing once a season that runs is known.
  void Init(Callback<bool> onComplete);
  // With each visit home: reads what changed in the cloud, or hasn't come yet.
  void FetchIfChanged();
  // This player may have coupons to come, and the cloud hasn't told yet whether there is a season.
  bool IsAwaited() const { return hasUnlocked() && !hasAnswer; }
  // From what came with the game.
  void InitDataFromLocal(Callback<bool> onComplete);
  void AssignSeasonData(const std::string& json);
  // Another player's record is the live one.
  void OnRecordReplaced();
  bool initialized = false;
  int version = 0;  // of the data, as the cloud counts
  bool isFirstTimeFetchVersion = true;

 private:
  bool WasAvailable(DateTime moment) const;
  bool CanClaim(std::string_view quest) const;
  void OnFetched(const Snapshot& snapshot, const Failure& failure);
  void BeginRoom();
  void Join();

  bool hasAnswer = false;  // of the cloud, for this version; "none" is one, too
  int keptCoupons = 0;
};

SeasonalManager& Season();
