#pragma once

#include <string>
#include <vector>

class Fields;

// The least version of the game that an event needs, for each store.
struct EventVersions {
  std::string Amazon, GooglePlay, Huawei, Ios;
  const std::string& ForThisStore() const;
};

// A prize of the weekend: what is due at so many won levels.
struct WeeklyReward {
  int target = 0;
  std::string rewardString;

  void Describe(Fields& f);
};

// The switches of all timed events, as their makers set them in the cloud, and what the events give.
struct RemoteEventData {
  int version = 0;

  bool canVivuzuDedidu = false;
  EventVersions minVersionVivuzuDedidu;
  bool canDivevidUzaziruvu = false;
  EventVersions minVersionDivevidUzaziruvu;
  bool canWeeklyEvent = false;
  EventVersions minVersionWeeklyEvent;
  std::vector<WeeklyReward> WERewards;
  bool canLevelOfTheDay = false;
  EventVersions minVersionLevelOfTheDay;
  std::vector<std::string> LOTDRewards;  // for each day in a row
  bool canMovesCollector = false;
  EventVersions minVersionMovesCollector;
  std::string MCTarget, MCReward;  // lists, divided by "|"

  // --- For testers
  std::string debug;      // the code of an event that is open whatever its switch says
  std::string weeklySet;  // the levels that the weekend takes

  void Describe(Fields& f);
};
