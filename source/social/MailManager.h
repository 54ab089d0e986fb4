#pragma once

#include "engine/Callback.h"
#include "engine/Component.h"

// The player's mails. None come yet.
class MailManager final : public Component {
 public:
  void Init(Callback<bool> onComplete) { onComplete(true); }
  void BeginListenForUserMailChanges() {}
};
