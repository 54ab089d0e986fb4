#pragma once

#include <string_view>

#include "engine/Component.h"
#include "engine/Event.h"

// Lies over the whole game like a page of the phone itself: an ad, the store, a sign-in. Only what is
// on it takes taps, and the back key is its own. Its objects are on the layer "Unblockable".
class SystemDialog final : public Component {
 public:
  // None while there is no screen to show it on.
  static SceneObject* Open(std::string_view templatePath);

  void OnCreate() override;
  void OnFrame() override;
  void OnDestroy() override;

  Event<> back;

 private:
  bool wasInputBlocked = false;
};
