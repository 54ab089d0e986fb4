/*
 * Checks how the switches from the cloud, the player's progress and the time together decide
 * whether an event is open, locked or shut. Switches go in as text through AssignRemoteEventData,
 * the way the cloud delivers them, and GateOf is then asked for the result. Texts without switches
 * and texts that can't be read are tried as well.
 */
#include "GameFixture.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "events/RemoteEventManager.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/Settings.h"

namespace {

struct Fixture : Game {
  Fixture() { Core::Instance()->Init(); }

  // The switches that the game came with, some of them changed.
  void Install(const std::string& changes) {
    // Both reads go into the same data: the second replaces only the fields that it names.
    // Starting from the file each time keeps the changes of one case out of the next.
    RemoteEventData data;
    REQUIRE(Json::Read(*Files::Read(Files::Assets() + "/RemoteEventTesting.txt"), data).empty());
    REQUIRE(Json::Read(changes, data).empty());
    RemoteEvents().AssignRemoteEventData(Json::Write(data));
  }
};

}  // namespace

TEST_CASE_FIXTURE(Fixture,
                  "An event is open to who has come far enough while its switch, its version and its time say so") {
  constexpr int unlockLevel = 30;
  struct Case {
    const char* changes;
    int levelsWon;
    bool isItsTime;
    EventGate gate;
    bool isTester = false;
  };
  // With an unlock level of 30 the event is open from 30, locked from 20 to 29 and shut below. The
  // debug text MC opens it against its switch and its time, but for a tester alone; MF leaves it
  // shut.
  constexpr Case cases[] = {
      {"{}", 30, true, EventGate::Open},
      {"{}", 29, true, EventGate::Locked},
      {"{}", 20, true, EventGate::Locked},
      {"{}", 19, true, EventGate::Shut},
      {"{}", 30, false, EventGate::Shut},
      {R"({"canMovesCollector": false})", 30, true, EventGate::Shut},
      {R"({"minVersionMovesCollectorGooglePlay": "99.0.0"})", 30, true, EventGate::Shut},
      {R"({"minVersionMovesCollectorGooglePlay": ""})", 30, true, EventGate::Shut},
      {R"({"minVersionMovesCollectorAmazon": "99.0.0"})", 30, true, EventGate::Open},
      {R"({"canMovesCollector": false, "debug": "MC"})", 30, false, EventGate::Shut},
      {R"({"canMovesCollector": false, "debug": "MC"})", 30, false, EventGate::Open, true},
      {R"({"canMovesCollector": false, "debug": "MF"})", 30, true, EventGate::Shut, true},
  };
  // Has to stand before the first Install. The unlock level of 0 rules out the player's progress
  // as the reason.
  CHECK(RemoteEvents().GateOf(RemoteEvent::MovesCollector, 0) == EventGate::Shut);  // nothing is known of it
  for (const Case& one : cases) {
    CAPTURE(one.changes);
    CAPTURE(one.levelsWon);
    Install(one.changes);
    Settings::Get().cheatActivate = one.isTester;
    SaveManager::publicData().currentLevelPlayed = one.levelsWon;
    CHECK(RemoteEvents().GateOf(RemoteEvent::MovesCollector, unlockLevel, one.isItsTime) == one.gate);
  }
}

TEST_CASE_FIXTURE(Fixture, "Without switches in the cloud every event stays shut") {
  for (const char* text : {"null", "{}", "[]"}) {
    CAPTURE(text);
    RemoteEvents().AssignRemoteEventData(text);
    CHECK(RemoteEvents().GateOf(RemoteEvent::MovesCollector, 0) == EventGate::Shut);
  }
}

TEST_CASE_FIXTURE(Fixture, "Switches that can't be read leave the others as they were") {
  Install(R"({"canWeeklyEvent": true, "WERewards": [{"target": 3, "rewardString": "10 gem"}]})");
  // An empty text, one that is cut off, and one with a list where a flag belongs. The last names
  // the very switch checked below, which still has to be on.
  for (const char* text : {"", "{", R"({"canWeeklyEvent": [1]})"}) RemoteEvents().AssignRemoteEventData(text);
  CHECK(RemoteEvents().remoteEventData->switches[RemoteEvent::WeeklyEvent].isOn);
  CHECK(RemoteEvents().remoteEventData->WERewards.at(0).rewardString == "10 gem");
}
