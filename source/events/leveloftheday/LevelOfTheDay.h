#pragma once

#include <memory>
#include <vector>

#include "engine/RunState.h"
#include "events/EventLevels.h"
#include "foundation/RegularData.h"

// One special level a day, with three tries that cost no lives. Days won in a row bring better prizes.
class LevelOfTheDay {
 public:
  static constexpr int LEVEL_TO_UNLOCK = 100;
  static constexpr int TRIES = 3;
  static constexpr int RESET_GEM = 50;

  static LevelOfTheDay& Instance() { return OneARun<LevelOfTheDay>(); }

  // Begins the new day, if one has come, and gets what is needed for it. Cheap while nothing has changed.
  void Init();
  // The level is there, for whoever has this version of the game.
  bool IsAnyEventAvailable() const;
  bool HasUnlocked() const;
  // Today's is unlocked and not won yet.
  bool IsWaiting() const { return IsAnyEventAvailable() && HasUnlocked() && !IsComplete(); }
  double GetEventTimeLeft() const;  // seconds to midnight

  std::shared_ptr<LevelDesign> GetCurrentDesign() const { return leveling.Design(currentLevelElement); }
  int currentLevelElement = 0;  // the number of its level
  // What it gives today.
  std::vector<RegularData> rewardsList;
  int rewardsFor = -1;  // the day, tier and season that they were drawn for

  void PlayLevel();
  void CompleteLevel();
  // A try was lost; after three the day is over.
  void FailLevel();
  bool IsComplete() const;
  bool IsFail() { return GetLevelLoseCount() >= TRIES && !IsComplete(); }
  // A try that was begun and never ended counts as lost from here on.
  int GetLevelLoseCount();
  // Today begins anew, if asked to with the first day's prizes.
  void ResetEvent(bool resetReward);
  // So many are left for today, or more: midnight may have brought all.
  void GiveTries(int count);

  // For testers: the level of a later or an earlier day, with all its tries. A later one begins with the first prizes.
  void Shift(int days);

  // A new visit home: what couldn't be had is asked for again.
  void OnHomeVisit();

 private:
  void DrawRewards();

  EventLevels leveling;
  int shift = 0;                   // days
  bool hasAskedForLevels = false;  // in this visit
};
