/*
 * Ties the switches and prizes of timed events to the names they have in the data. The names of
 * the switches are derived from the members of RemoteEvent, so a new member gets its five fields
 * without further code here.
 */
#include "events/RemoteEventData.h"

#include <array>

#include "engine/Fields.h"
#include "shell/Settings.h"

namespace {

// What a switch and its versions are called.
using Names = std::array<std::string, 5>;
const std::map<RemoteEvent, Names>& AllNames() {
  static const auto all = [] {
    std::map<RemoteEvent, Names> names;
    for (const auto& [number, name] : EnumMembers<RemoteEvent>()) {
      const std::string event(name), version = "minVersion" + event;
      // MovesCollector gives "canMovesCollector", "minVersionMovesCollectorAmazon" and so on.
      // Describe picks the names by position, so the order here must match the one there.
      names[static_cast<RemoteEvent>(number)] = {"can" + event, version + "Amazon", version + "GooglePlay",
                                                 version + "Huawei", version + "Ios"};
    }
    return names;
  }();
  return all;
}

}  // namespace

const std::string& EventVersions::ForThisStore() const {
  const auto& store = Settings::Get().targetPlatform;
  return store == TargetPlatform::Amazon ? Amazon : store == TargetPlatform::GooglePlay ? GooglePlay : Huawei;
}

void WeeklyReward::Describe(Fields& f) { f("target", target)("rewardString", rewardString); }

void RemoteEventData::Describe(Fields& f) {
  f("version", version);
  for (const auto& [event, names] : AllNames()) {
    // Creates the entry if there is none, so each event has one after reading, even if the text
    // doesn't mention it. RemoteEventManager::GateOf relies on that.
    auto& [isOn, minVersion] = switches[event];
    f(names[0].c_str(), isOn)(names[1].c_str(), minVersion.Amazon)(names[2].c_str(), minVersion.GooglePlay);
    f(names[3].c_str(), minVersion.Huawei)(names[4].c_str(), minVersion.Ios);
  }
  f("WERewards", WERewards)("LOTDRewards", LOTDRewards)("MCTarget", MCTarget)("MCReward", MCReward);
  f("debug", debug)("weeklySet", weeklySet);
}
