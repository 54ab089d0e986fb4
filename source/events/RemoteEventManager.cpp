/*
 * Decides how far each timed event is open to the player and keeps the switches behind that up to
 * date. Text from the cloud or from the game's own assets passes through Install, which replaces
 * `remoteEventData` only when it could be read. GateOf combines those switches with the player's
 * level and the game's version at each call. Home visits compare the cloud's version number with
 * the one last read from there and load the switches again when they differ.
 */
#include "events/RemoteEventManager.h"

#include <stdexcept>

#include "backend/cloud/BackendManager.h"
#include "engine/Classes.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "shell/Core.h"
#include "shell/Feature.h"
#include "shell/Settings.h"

template struct Registered<RemoteEventManager>;

RemoteEventManager& RemoteEvents() { return *Core::Instance()->remoteEventManager; }

namespace {

constexpr int levelsInSight = 10;  // so long before it opens an event shows its button

// With one of them in the cloud, testers play that event whatever its switch says.
const std::map<RemoteEvent, std::string_view> debugCodes{
    {RemoteEvent::VivuzuDedidu, "MF"}, {RemoteEvent::DivevidUzaziruvu, "WW"}, {RemoteEvent::MovesCollector, "MC"}};

// An event without a proper version stays closed: it may need more than this game has.
bool IsNewEnough(const std::string& version) {
  try {
    return Utilities::IsCurrentVersionEnough(version);
  } catch (const std::invalid_argument&) {
    return false;
  }
}

}  // namespace

// --- The gate

EventGate RemoteEventManager::GateOf(RemoteEvent event, int unlockLevel, bool isItsTime) const {
  if (!remoteEventData) return EventGate::Shut;
  // `at` throws for an event without an entry; reading the switches creates one for each.
  const EventSwitch& its = remoteEventData->switches.at(event);
  const auto code = debugCodes.find(event);
  // A forced event skips its switch, its calendar and the version check, but not the level check
  // below.
  const bool isForced =
      Settings::Get().cheatActivate && code != debugCodes.end() && remoteEventData->debug == code->second;
  const bool isHeld = its.isOn && isItsTime && IsNewEnough(its.minVersion.ForThisStore());
  const int level = SaveManager::publicData().currentLevelPlayed;
  // With an `unlockLevel` of 30, levels below 20 find the gate Shut, 20 to 29 Locked, and from 30
  // on Open.
  if ((!isHeld && !isForced) || level < unlockLevel - levelsInSight) return EventGate::Shut;
  return level < unlockLevel ? EventGate::Locked : EventGate::Open;
}

std::string RemoteEventManager::UnlockText(int unlockLevel) {
  // `unlockLevel` counts the levels to win before, so the level at which it opens is one higher.
  return Utilities::Replace(outside->translate("unlock_at_level", "Unlocks at level {0}"), "{0}",
                            std::to_string(unlockLevel + 1));
}

// --- The switches

// Without a cloud, or with none in reach, the events stay closed until a later visit home.
void RemoteEventManager::Init(Callback<bool> onComplete) {
  if (initialized) return onComplete(true);
  // This way out doesn't call `onComplete`, so nobody may depend on an answer.
  if (!*BackendManager::IsInitialized) return;
  BackendManager::FetchRemoteEventData({this, [this, onComplete](Snapshot snapshot, Failure failure) {
                                          if (failure)
                                            Log::Warning("[RemoteEventManager] The switches of events can't be read: " +
                                                         failure.messages.front());
                                          else if (Install(snapshot.json))
                                            version = remoteEventData->version;
                                          // Says true after a failure too: it means that the
                                          // attempt is over. Whether there are switches is told by
                                          // `initialized`.
                                          onComplete(true);
                                        }});
}

void RemoteEventManager::InitDataFromLocal(Callback<bool> onComplete) {
  // A missing file becomes empty text, which Install refuses, so the switches stay as they were.
  AssignRemoteEventData(Files::Read(Files::Assets() + "/RemoteEventTesting.txt").value_or(""), std::move(onComplete));
}

void RemoteEventManager::AssignRemoteEventData(const std::string& text, Callback<bool> onComplete) {
  // `version` isn't touched here, as it is compared with the cloud's number only.
  Install(text);
  onComplete(true);
}

// What can't be read leaves the switches as they are.
bool RemoteEventManager::Install(const std::string& text) {
  // Reads into a fresh object, so a text that breaks off halfway can't mix with the switches in
  // use.
  RemoteEventData data;
  if (const std::string fault = text.empty() ? "there are none" : Json::Read(text, data); !fault.empty()) {
    Log::Error("[RemoteEventManager] No switches of events: " + fault);
    return false;
  }
  remoteEventData = std::move(data);
  initialized = true;
  return true;
}

void RemoteEventManager::FetchIfChanged() {
  if (Settings::Get().targetPlatform == TargetPlatform::Amazon || BackendManager::CheckIfCanUpdatedata()) return;
  BackendManager::FetchRemoteEventVersion({this, [this](Snapshot snapshot, Failure failure) {
                                             int current = 0;
                                             // Any difference counts, a lower number too, so the
                                             // makers can also go back to earlier switches.
                                             if (failure || !snapshot || !Json::Read(snapshot.json, current).empty() ||
                                                 current == version)
                                               return;
                                             // Init would return at once if this stayed true. The
                                             // old switches remain in use until new ones are
                                             // installed, and if that fails `version` stays too,
                                             // so the next visit tries again.
                                             initialized = false;
                                             Init();
                                           }});
}

static const Feature eventsFeature("events", {.onHomeVisit = [] { RemoteEvents().FetchIfChanged(); }});
