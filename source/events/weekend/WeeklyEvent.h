#pragma once

#include <memory>
#include <optional>
#include <vector>

#include "engine/DateTime.h"
#include "engine/RunState.h"
#include "events/EventLevels.h"
#include "events/RemoteEventData.h"
#include "foundation/RegularData.h"

struct WeeklyEventProgress;

// Where a weekend stands.
enum class EventStatus { NotReady, Countdown, OnProgress, Expired };

// The weekend trail: ten levels of its own from Friday until Monday, announced from Thursday on. Each try costs a
// token (EventBypass.h). Chests wait on the way; whoever loses with the last token falls back to a checkpoint.
class WeeklyEvent {
 public:
  static constexpr int LEVEL_TO_UNLOCK = 30;
  // Sold once a weekend.
  static constexpr const char* DEAL = "weekend_deal_599";

  // One weekend, with its levels and chests as they were set when it came into sight.
  struct Event {
    DateTime countdownDate, startDate, endDate;
    std::vector<WeeklyReward> rewards;
    EventLevels leveling;
    int CurrentLevelSet = 0;

    EventStatus Status() const;
    double GetEventTimeLeft() const;      // seconds to the end
    double GetCountdownTimeLeft() const;  // seconds to the start

    // Levels won; the next one to play.
    int CurrentLevel() const;
    bool IsComplete() const;
    int CurrentCheckPoint() const;
    std::shared_ptr<LevelDesign> GetCurrentLevelDesign() const { return leveling.Design(CurrentLevel()); }

    // The chest that lies ahead; none behind the last. One that was passed without being opened is gone.
    const WeeklyReward* GetNextReward() const;
    // It stands at the level that was just won.
    bool IsChestDue() const;
    // The weekend is over, and the chest still waits for a visit home.
    bool HasLeftChest() const;
  };
  static constexpr int FIRST_CHECKPOINT = 3;
  static constexpr int SECOND_CHECKPOINT = 7;

  static WeeklyEvent& Instance() { return OneARun<WeeklyEvent>(); }

  // Goes on with the running weekend or begins the next, once no chest of the last one waits. Cheap while nothing has
  // changed.
  void Init();
  // None while no weekend is in sight.
  const Event* currentActiveEvent() const { return event ? &*event : nullptr; }
  // Of this weekend.
  static WeeklyEventProgress& Progress();

  // It is there, or announced, for whoever has this version of the game.
  bool isAnyEventAvailable() const;
  bool ShouldShowWindow() const;

  // --- Levels
  void CompleteLevel(int movesLeft);
  // One was given up.
  static void FailLevel();
  // At home no level runs any more: who has lost the last token falls back.
  void CheckForResetLevel();

  // --- Chests
  // Draws what the tier gives. A piece of furniture takes the place of coins while there is one to be had.
  std::vector<RegularData> GetRewardsData(const WeeklyReward& tier) const;
  void ClaimReward(bool containSeasonalCoupon);

  // For testers: today, with the levels of that set, or with this week's for 0.
  void HoldToday(int levelSet);

  // A new visit home: what couldn't be had is asked for again.
  void OnHomeVisit();

 private:
  void Begin();
  void SyncProgress() const;

  std::optional<Event> event;
  bool hasAskedForLevels = false;  // in this visit
};
