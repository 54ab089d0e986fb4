#pragma once

#include <map>
#include <string>
#include <vector>

class Fields;

// The timed events. Each has its switch in assets/cloud/seeds.json and, for games without a cloud, in
// assets/RemoteEventTesting.txt: "canMovesCollector", and "minVersionMovesCollector" with the name of each store.
enum class RemoteEvent { VivuzuDedidu, DivevidUzaziruvu, WeeklyEvent, LevelOfTheDay, MovesCollector };

// The least version of the game that an event needs, for each store.
struct EventVersions {
  std::string Amazon, GooglePlay, Huawei, Ios;
  const std::string& ForThisStore() const;
};

// Whether an event is on, and from which version of the game.
struct EventSwitch {
  bool isOn = false;
  EventVersions minVersion;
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
  std::map<RemoteEvent, EventSwitch> switches;  // all, once they were read

  std::vector<WeeklyReward> WERewards;
  std::vector<std::string> LOTDRewards;  // for each day in a row
  std::string MCTarget, MCReward;        // lists, divided by "|"

  // --- For testers
  std::string debug;      // the code of an event that is open whatever its switch says
  std::string weeklySet;  // the levels that the weekend takes

  void Describe(Fields& f);
};
