#pragma once

#include "engine/Callback.h"
#include "engine/Component.h"

// The switchboard of events that the cloud turns on. None are on yet.
class RemoteEventManager final : public Component {
 public:
  void Init(Callback<bool> onComplete) { onComplete(true); }
  // From what came with the game.
  void InitDataFromLocal(Callback<bool> onComplete) { onComplete(true); }
};
