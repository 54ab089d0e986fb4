#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/DateTime.h"
#include "services/reminders/Reminders.h"

// Reminders that bring the player back, and topics of messages from the cloud. The list of reminders is made whenever
// the window is hidden, and forgotten when it's back: so nothing rings for somebody who is there.
class LocalNotificationManager final : public Component {
 public:
  void OnCreate() override;
  void OnPause(bool paused) override;

  void ScheduleLocalNotifications();
  void ClearAllLocalNotifications() { pending.clear(); }
  const std::vector<LocalNotificationData>& Pending() const { return pending; }
  // Shows what is due while no frame runs.
  void ShowDue();
  // The reminder that the game was opened from, or -1.
  int clickedNotificationID = -1;
  void NotificationClickHandler(int id);
  // Opens what it was about. Home calls this once it's quiet.
  void Follow();
  bool disabled = false;

  // --- Topics. What the device is subscribed to is remembered by its key, once the cloud has noted it.
  // Without a value of its own the topic is the key with the player's language, as in "All-EN".
  void SubscribeTopic(const std::string& key, const std::string& customValue = {});
  void UnsubscribeTopic(const std::string& key, bool removeKey);
  void LanguageUpdated(const std::string& previousLanguage, const std::string& currentLanguage);

 private:
  std::vector<LocalNotificationData> pending;
  DateTime scheduled;
};

LocalNotificationManager& Notifications();
