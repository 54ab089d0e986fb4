#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/DateTime.h"
#include "engine/Vector2.h"
#include "foundation/RegularData.h"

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
  // It's there, and today's door still has its gift.
  bool IsDoorClosed() const;
  std::vector<RegularData> Reward(int day) const;
  // Of the day on which its window was opened: midnight may have passed since. Once, shown at a point of the world.
  void Claim(int day, Vector2 worldPosition = {});

  // A film gives a door's gift once more. Its last page still covers the calendar then.
  bool CanShowBonusAds() const;
  void OnRewardVideoWatched(int day);

 private:
  struct CalendarEventData {
    DateTime startDate;
    DateTime endDate;
    std::string rewardStr;  // of each day, between "|"
    void Describe(Fields& f);
  };

  CalendarEventData data;
  std::vector<std::string> rewards;
  bool hasShowedWindow = false;
};

CalendarEventManager& AdventCalendar();
