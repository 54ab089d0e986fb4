#pragma once

#include <string>

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Log.h"

// Tells the views of the log on the screen what any thread has written. What they themselves report goes to the
// console only: shown, it would call for itself for ever.
class GlobalLogHandler final : public Component {
 public:
  void OnEnable() override;
  void OnDisable() override;

  // In the order in which it was written; what only helps to look into a fault is left out.
  Event<Log::Level, std::string> logged;

 private:
  static void Tell(Log::Level level, const std::string& message);
  int listener = 0;
};
