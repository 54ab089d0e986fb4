#pragma once

#include <optional>
#include <string>

#include "engine/Callback.h"
#include "engine/Component.h"
#include "events/RemoteEventData.h"

// How far a player may go into an event.
enum class EventGate {
  Shut,    // nothing of it is shown
  Locked,  // its button is there and tells at which level it opens
  Open,
};

// The switchboard of the timed events: their makers turn them on and off in the cloud, without a new game. Builds
// without the cloud read what came with the game.
class RemoteEventManager final : public Component {
 public:
  // Whether an event is open to this player. `isItsTime` is the event's own calendar; `unlockLevel` the number of
  // levels to win before. Asked again each time, since switches may change.
  EventGate GateOf(RemoteEvent event, int unlockLevel, bool isItsTime = true) const;
  bool IsOpen(RemoteEvent event, int unlockLevel, bool isItsTime = true) const {
    return GateOf(event, unlockLevel, isItsTime) == EventGate::Open;
  }
  // What a locked button says: "Unlocks at level 31".
  static std::string UnlockText(int unlockLevel);

  // Reads the switches, unless they are there.
  void Init(Callback<bool> onComplete = {});
  // From what came with the game.
  void InitDataFromLocal(Callback<bool> onComplete = {});
  void AssignRemoteEventData(const std::string& text, Callback<bool> onComplete = {});
  // With each visit home: switches that changed in the cloud are read again.
  void FetchIfChanged();

  std::optional<RemoteEventData> remoteEventData;
  bool initialized = false;
  int version = 0;  // of what was read from the cloud last

 private:
  bool Install(const std::string& text);
};

RemoteEventManager& RemoteEvents();
