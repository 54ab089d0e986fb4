#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/DateTime.h"

class Fields;

// The advent calendar: from the 1st to the 24th of December a door a day, each with a gift. A missed one stays lost.
// Days and gifts come with the game, in assets/CalendarEventTesting.txt; the year is always this one.
class CalendarEventManager final : public Component {
 public:
  static constexpr int LEVEL_TO_UNLOCK = 30;

  void Init();
  bool initialized = false;
  bool HasStarted() const;
  bool HasEnded() const;
  bool HasUnlocked() const;
  // It opens by itself until today's gift was taken, and once a run after that.
  bool ShouldShow();

  // Days count from 0. One without a door is -1.
  int CurrentRewardIndex() const;
  bool IsClaimed(int day) const;
  const std::string& Reward(int day) const { return rewards.at(day); }
  void ClaimTodayReward();

  // A film gives today's gift once more.
  bool CanShowBonusAds() const;
  void OnRewardVideoWatched();

 private:
  struct CalendarEventData {
    DateTime startDate;
    DateTime endDate;
    std::string rewardStr;  // of each day, between "|"
    void Describe(Fields& f);
  };
  void Give(int day) const;

  CalendarEventData data;
  std::vector<std::string> rewards;
  bool hasShowedWindow = false;
};
