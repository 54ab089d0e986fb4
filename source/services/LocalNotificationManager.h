#pragma once

#include <string_view>

#include "engine/Component.h"

// Reminders on the phone, and topics of messages from the cloud. None are sent yet.
class LocalNotificationManager final : public Component {
 public:
  // The reminder from which the game was opened, or -1.
  int clickedNotificationID = -1;
  void SubscribeTopic(std::string_view /*key*/, std::string_view /*customValue*/ = {}) {}
  void LanguageUpdated(std::string_view /*previous*/, std::string_view /*current*/) {}
};
