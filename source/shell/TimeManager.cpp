/*
 * Runs the game's clock as a start point plus Clock::RealTime(), lets a server's time replace that
 * start point, and turns a new day into a reset of the daily counters. Startup, the tick each
 * second, a resumed app and a replaced record reset nothing themselves: they set willSetLoginInfo,
 * and the next frame starts SetLoginInfo. That routine waits for canUpdateLoginInfoToDB, so no
 * counter is reset before the record is ready for it. Several requests within one frame end in one
 * routine.
 */
#include "shell/TimeManager.h"

#include <array>
#include <utility>

#include "backend/auth/BackendUser.h"
#include "backend/cloud/BackendDbManager.h"
#include "backend/cloud/BackendManager.h"
#include "backend/http/HttpClient.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Device.h"
#include "engine/Fields.h"
#include "engine/Log.h"
#include "engine/Setup.h"
#include "engine/Tween.h"
#include "events/daily/FortuneWheel.h"
#include "foundation/CustomData.h"
#include "foundation/Days.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusType.h"
#include "foundation/Periods.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/Feature.h"
#include "shell/Settings.h"

template struct Registered<TimeManager>;

TimeManager& ServerClock() { return *Core::Instance()->timeManager; }

namespace {

constexpr std::array months{"January", "February", "March",     "April",   "May",      "June",
                            "July",    "August",   "September", "October", "November", "December"};

std::string Year(DateTime date) { return date.Iso().substr(0, 4); }

void SetFirstDay(PlayerData& player, DateTime today) {
  // A public first day is never overwritten. If it is unset, the one from the private data moves
  // over, and only without that too does today count.
  if (!player.publicData.firstDayPlayed.IsUnset()) return;
  const DateTime older = player.privateData.firstDayPlayed;
  player.publicData.firstDayPlayed = older.IsUnset() ? today : older;
}

void ResetDay(PlayerData& player) {
  player.todayTotalSession = 1;
  player.privateData.voteCountToday = 0;
  player.privateData.submissionCountToday = 0;
  player.privateData.tavissaOfferLimit = 0;
  for (int& count : player.privateData.limitAdsBonusCounter) count = 0;
  FortuneWheel::Instance().GenerateNewRewards();
  if (BackendManager::IsAuthLoggedIn()) BackendManager::BackupToStorage();
}

void ReportReturn(int daysPlayed) {
  // daysPlayed starts at 1 on the first day, so the event's number is one lower: 4 is reported as
  // day_3, 6 as day_5 and 11 as day_10.
  if (daysPlayed == 4 || daysPlayed == 6 || daysPlayed == 11)
    WrapperClass::LogEvent("player_returned_day_" + std::to_string(daysPlayed - 1));
}

// The wheel's prizes are of the day, too.
void OnRecordReplaced() {
  // The new record brings its own lastTimePlayed, so the calendar has to be looked at again.
  ServerClock().willSetLoginInfo = true;
  FortuneWheel::Instance().GenerateNewRewards();
}
const Feature daysFeature("days", {.onRecordReplaced = &OnRecordReplaced});

}  // namespace

void TimeManager::OnCreate() {
  // Taking off the running time makes timeAtStart + RealTime() the present. At 12:00:05 with 5
  // seconds run it is 12:00:00, and at 65 seconds the sum gives 12:01:05.
  timeAtStart = Clock::UtcNow().AddSeconds(-Clock::RealTime());
  Repeat(this, 1, 1, [this] { TickTime(); }).RealTime().Id("global");
}

void TimeManager::OnFirstFrame() {
  if (Settings::Get().targetPlatform == TargetPlatform::Amazon) return GetWebServerTime();
  if (BackendManager::IsUsed()) return void(StartRoutine(GetBackendServerTime()));
  // Without a cloud no server's time will come and ask for it.
  willSetLoginInfo = true;
}

// The cloud doesn't serve this store's builds, but every web server tells the time with its answers.
void TimeManager::GetWebServerTime() {
  // Without an address, or with an answer that has no date, the flag is set directly; with a date
  // SetServerTime sets it. So the daily look comes even if no server's time does.
  const std::string server = Setup::Text("time.server");
  if (server.empty()) return void(willSetLoginInfo = true);
  const auto take = [this](const HttpAnswer& answer) {
    if (!answer.date.IsUnset()) return SetServerTime(answer.date);
    Log::Warning("No server's time: " + answer.error);
    willSetLoginInfo = true;
  };
  HttpClient::Instance()->Send({.address = server, .timeOut = 10}, {this, take});
}

// Offline the device's time has to do until the server's comes.
Routine<> TimeManager::GetBackendServerTime() {
  co_await Until([] { return *BackendManager::IsInitialized; });
  BackendManager* backend = BackendManager::Instance();
  offsetListener = backend->DB->Listen(".info/serverTimeOffset", {this, &TimeManager::OnReceivedTimeOffset});
  backend->CheckInternetConnection({this, [this] {
                                      if (!*BackendManager::IsOnline) willSetLoginInfo = true;
                                    }});
}

void TimeManager::OnReceivedTimeOffset(Snapshot offset) {
  std::int64_t milliseconds = 0;
  // An unreadable value returns before Forget, so the listener stays and a later value can still
  // set the time. After the first good one it is dropped.
  if (!offset || !types::ReadNumber(offset.json, milliseconds)) return;
  BackendManager* backend = BackendManager::Instance();
  backend->DB->Forget(offsetListener);
  // The game's own cloud tells the time of this device and what a developer added, which ServerTime adds again.
  if (backend->HasOwnCloud()) milliseconds = 0;
  // The offset is in milliseconds: 2500 puts the server 2.5 seconds ahead of the device. Dividing
  // as a double keeps the fraction.
  SetServerTime(Clock::UtcNow().AddSeconds(static_cast<double>(milliseconds) / 1000));
  Log::Info("The server's time is " + ServerTime().Iso());
  SendLoginEvent();
}

void TimeManager::SendLoginEvent() const {
  const BackendUser* user = BackendManager::User();
  // The flag is set only when a user is there, so a call without one doesn't use up the event.
  if (*Core::hasSentLoginEvent || !user) return;
  *Core::hasSentLoginEvent = true;
  const PublicData& player = SaveManager::publicData();
  EventBus::Instance().TriggerEvent(EventBusType::LOGIN_EVENT,
                                    LoginCustomData{user->UserId, GetCurrentTime(), player.firstDayPlayed,
                                                    Device::Platform(), Core::Instance()->mediaSource, player.country});
}

void TimeManager::OnFrame() {
  if (!willSetLoginInfo) return;
  // Cleared before the routine starts, so a request made from then on is kept for a later frame.
  willSetLoginInfo = false;
  StartRoutine(SetLoginInfo());
}

// While the app slept no tick came.
void TimeManager::OnPause(bool paused) {
  if (paused) return;
  if (canUpdateLoginInfoToDB) Periods::PutRight();
  CheckDay();
}

void TimeManager::CheckDay() {
  // While canUpdateLoginInfoToDB is false nothing is asked for; otherwise each tick on a new day
  // would start one more routine that only waits.
  if (canUpdateLoginInfoToDB && Days::IsNewSince(SaveManager::publicData().lastTimePlayed)) willSetLoginInfo = true;
}

void TimeManager::TickTime() {
  CheckDay();
  // Without a server the device's clock counts, which may be put right while the game runs.
  const DateTime now = Clock::UtcNow();
  // The exchange stores this tick's time and hands back the last one. If that was 12:00:10 and it
  // is now 11:59:00, the clock was set back and the date is looked at again.
  if (now < std::exchange(deviceTime, now)) willSetLoginInfo = true;
}

// The added minutes of the record count only once a server's time is known; until then this is the
// plain device clock.
DateTime TimeManager::GetCurrentTime() const { return IsServerTimeAvailable() ? ServerTime() : Clock::UtcNow(); }

DateTime TimeManager::ServerTime() const {
  const DateTime now = timeAtStart.AddSeconds(Clock::RealTime());
  return now.AddMinutes(static_cast<double>(SaveManager::playerData().addedTime));
}

void TimeManager::SetServerTime(DateTime time) {
  timeAtStart = time.AddSeconds(-Clock::RealTime());
  serverStatus = ServerStatus::Available;
  willSetLoginInfo = true;
}

std::string TimeManager::CurrentMonth() const { return months.at(ServerTime().Month() - 1); }

std::string TimeManager::GetPreviousMonthAndYear(int totalMonthsBack) const {
  // Only 0 and negative numbers pass. In January 2024, -1 gives "December_2023", as the year is
  // read from the shifted date.
  if (totalMonthsBack > 0) {
    Log::Error("Invalid totalMonthsBack ! Value must below -1 and must integer!");
    return "NOT AVAILABLE";
  }
  const DateTime then = ServerTime().AddMonths(totalMonthsBack);
  return std::string(months.at(then.Month() - 1)) + "_" + Year(then);
}

int TimeManager::GetTotalDaysPlayed() const { return Days::Since(SaveManager::publicData().firstDayPlayed) + 1; }

Routine<> TimeManager::SetLoginInfo() {
  co_await Until([this] { return canUpdateLoginInfoToDB; });
  Periods::PutRight();
  PlayerData& player = SaveManager::playerData();
  const DateTime today = Days::Today();
  // Read before lastTimePlayed is overwritten below; afterwards a first run couldn't be told from
  // a later one.
  const bool isFirstTime = player.publicData.lastTimePlayed.IsUnset();
  if (isFirstTime) SetFirstDay(player, today);
  // A first run counts as one day so that ResetDay runs. On the same day the difference is 0 and
  // the counters stay.
  const int days = isFirstTime ? 1 : Days::Since(player.publicData.lastTimePlayed);
  // Set before ResetDay, which may start a backup of the record.
  player.publicData.lastTimePlayed = today;
  if (days >= 1) ResetDay(player);
  Log::Info("Update login info");
  SaveManager::SaveGame();
  ReportReturn(GetTotalDaysPlayed());
  // Called on each pass, even if the date is the same as before, so whoever sets it must bear
  // repeated calls.
  if (OnDayChanged) OnDayChanged();
}
