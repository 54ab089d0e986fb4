#pragma once

#include <functional>
#include <string>

#include "engine/Component.h"
#include "engine/DateTime.h"

struct Snapshot;

// The time of the game's rules: the server's once it is known, else the device's. It looks each
// second whether a new day has come, which brings the daily resets.
class TimeManager final : public Component {
 public:
  enum class ServerStatus { NotAvailable, Available };

  void OnCreate() override;
  void OnFirstFrame() override;
  void OnFrame() override;
  void OnPause(bool paused) override;

  DateTime GetCurrentTime() const;
  // With the developer's offset.
  DateTime ServerTime() const;
  // The real time has come, from the cloud or from a web server.
  void SetServerTime(DateTime time);
  bool IsServerTimeAvailable() const { return serverStatus == ServerStatus::Available; }

  std::string CurrentMonth() const;
  // "March_2024"; 0 is this month, -1 the one before.
  std::string GetPreviousMonthAndYear(int totalMonthsBack = -1) const;
  // The first day played counts as 1.
  int GetTotalDaysPlayed() const;

  // Asks for one look at the calendar in the next frame: a new day resets what counts by days.
  bool willSetLoginInfo = false;
  // It waits until the player has come home.
  bool canUpdateLoginInfoToDB = false;
  std::function<void()> OnDayChanged;
  // Looks whether a midnight has passed. Each tick does so, too.
  void CheckDay();

 private:
  void TickTime();
  void GetWebServerTime();
  Routine<> GetBackendServerTime();
  void OnReceivedTimeOffset(Snapshot offset);
  void SendLoginEvent() const;
  Routine<> SetLoginInfo();

  ServerStatus serverStatus = ServerStatus::NotAvailable;
  int offsetListener = 0;
  DateTime timeAtStart;  // of the run: the server's once it is known, else the device's
  DateTime deviceTime;   // at the last tick
};

TimeManager& ServerClock();
