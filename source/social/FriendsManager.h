#pragma once

#include "engine/Callback.h"
#include "engine/Component.h"

// The player's friends. There are none yet.
class FriendsManager final : public Component {
 public:
  void Init(Callback<bool> onComplete) { onComplete(true); }
};
