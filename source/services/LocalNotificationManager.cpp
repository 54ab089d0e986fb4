/*
 * Runs two separate things: reminders on this computer and topics in the cloud. Hiding the window
 * notes the moment and fills the pending list; ShowDue compares the time passed since then with
 * each reminder and drops those that are due. A click on a notice only stores its id, which Follow
 * later turns into a page. Topics are changed by cloud functions, and Preferences follow only when
 * the answer brings no error.
 */
#include "services/LocalNotificationManager.h"

#include <algorithm>

#include "backend/auth/BackendAuthManager.h"
#include "backend/http/WebRequestManager.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/DesktopNotice.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "engine/Setup.h"
#include "engine/WhileHidden.h"
#include "events/daily/FortuneWheel.h"
#include "services/WrapperClass.h"
#include "shell/Constants.h"
#include "shell/Core.h"
#include "shell/Settings.h"
#include "shell/language/LocalizationTable.h"
#include "vaza/home/HomePopUp.h"

template struct Registered<LocalNotificationManager>;

LocalNotificationManager& Notifications() { return *Core::Instance()->localNotificationManager; }

namespace {

// Can be called when there is no Core or no manager yet, hence both checks.
const WhileHidden due([] {
  const Core* core = Core::Instance();
  if (core && core->localNotificationManager) core->localNotificationManager->ShowDue();
});

bool HasMessages() { return Settings::Get().targetPlatform != TargetPlatform::Amazon; }

using OnTopic = Callback<std::optional<WebRequestError>, std::optional<WebRequestResponse<>>>;
void TellCloud(const char* function, const std::string& topic, OnTopic onDone) {
  WebRequestManager::CallFunction(function, {{"topic", topic}}, std::move(onDone));
}

}  // namespace

void LocalNotificationManager::OnCreate() {
  clickedNotificationID = static_cast<int>(Setup::Number("reminder"));
  // Runs with each sign-in; SubscribeTopic returns early when the topic is already noted.
  BackendAuthManager::SignedIn->Add(this, [this] { SubscribeTopic(Constants::PUSH_ALL); });
}

// --- Reminders

void LocalNotificationManager::OnPause(bool paused) {
  paused ? ScheduleLocalNotifications() : ClearAllLocalNotifications();
}

void LocalNotificationManager::ScheduleLocalNotifications() {
  if (disabled) return;
  scheduled = Clock::UtcNow();
  pending = Reminders::All();
  // ShowDue searches for the end of the due ones and erases them from the front, which works only
  // in order of time.
  std::ranges::stable_sort(pending, {}, &LocalNotificationData::time);
}

// Of those that fell due while the computer slept only the latest is shown.
void LocalNotificationManager::ShowDue() {
  constexpr double late = 600;
  // Reminder times are seconds counted from the moment of scheduling, not times of day.
  const double passed = Clock::UtcNow() - scheduled;
  const auto isDue = [passed](const LocalNotificationData& reminder) { return reminder.time <= passed; };
  const auto end = std::ranges::partition_point(pending, isDue);
  // With 5000 seconds passed and reminders at 1000, 4500 and 4900, the first is 4000 late and
  // skipped, the second is 500 late and shown, and the third is shown as the last one due, however
  // late.
  for (auto reminder = pending.begin(); reminder != end; ++reminder)
    if (reminder + 1 == end || passed - reminder->time < late)
      DesktopNotice::Show(reminder->title, reminder->message,
                          [manager = Ref(this), id = reminder->id] { manager->NotificationClickHandler(id); });
  // The skipped ones go as well, so none of them turns up at the next call.
  pending.erase(pending.begin(), end);
}

void LocalNotificationManager::NotificationClickHandler(int id) {
  clickedNotificationID = id;
  WrapperClass::LogEvent("Clicked Notif " + std::to_string(id));
}

void LocalNotificationManager::Follow() {
  // Cleared while it is read, so one click opens its page only once.
  const int clicked = std::exchange(clickedNotificationID, -1);
  if (clicked == static_cast<int>(LocalNotificationID::SpinWheel)) FortuneWheel::Instance().ShowSpinWheel();
  if (clicked == static_cast<int>(LocalNotificationID::LifeFull)) HomePopUp::Open("Decor/WMoreLives");
}

// --- Topics

void LocalNotificationManager::SubscribeTopic(const std::string& key, const std::string& customValue) {
  if (!HasMessages()) return;
  const std::string topic =
      customValue.empty() ? key + "-" + LocalizationTable::Instance()->CurrentLanguage() : customValue;
  const std::string known = Preferences::GetText(key);
  if (known == topic) return;
  // The key stays, because the answer to the subscription below overwrites it with the new topic.
  if (!known.empty()) UnsubscribeTopic(key, false);
  TellCloud("SubscribeTopic", topic, {this, [key, topic](std::optional<WebRequestError> error, const auto&) {
                                        if (error) return Log::Warning("[LocalNotificationManager] " + error->message);
                                        Preferences::SetText(key, topic);
                                      }});
}

void LocalNotificationManager::UnsubscribeTopic(const std::string& key, bool removeKey) {
  const std::string known = Preferences::GetText(key);
  if (!HasMessages() || known.empty()) return;
  TellCloud("UnsubscribeTopic", known,
            {this, [key, known, removeKey](std::optional<WebRequestError> error, const auto&) {
               if (error) return Log::Warning("[LocalNotificationManager] " + error->message);
               // The answer comes later; if the key has been given another topic meanwhile, that
               // one is kept.
               if (removeKey && Preferences::GetText(key) == known) Preferences::Delete(key);
             }});
}

// The language is what follows the last dash: a tournament's room may hold others.
void LocalNotificationManager::LanguageUpdated(const std::string&, const std::string& currentLanguage) {
  for (const char* key : {Constants::PUSH_ALL, Constants::PUSH_TOURNAMENT_RANK, Constants::PUSH_TOURNAMENT_START}) {
    const std::string known = Preferences::GetText(key);
    const std::size_t dash = known.rfind('-');
    // No dash also covers an empty text, which means that nothing is subscribed under this key.
    if (dash == known.npos || known.substr(dash + 1) == currentLanguage) continue;
    // "room-7-EN" becomes "room-7-DE" when the language is "DE". Since it differs from the known
    // topic, SubscribeTopic gives up the old one first.
    SubscribeTopic(key, known.substr(0, dash + 1) + currentLanguage);
  }
}
