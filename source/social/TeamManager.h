#pragma once

#include "engine/Callback.h"
#include "engine/Component.h"

// The player's team. Nobody is in one yet.
class TeamManager final : public Component {
 public:
  void Init(Callback<bool> onComplete) { onComplete(true); }
  // Once for each won level.
  void UpdateActivePoint() {}
};
