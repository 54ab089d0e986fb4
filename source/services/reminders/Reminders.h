#pragma once

#include <string>
#include <vector>

// What a reminder is about. Those of a contest count on from the last one, by a hundred for each of its days.
enum class LocalNotificationID {
  Day1,
  Day1Plus,
  Day3,
  Day7,
  Day14,
  Day30,
  LifeFull,
  SpinWheel,
  WeeklyEvent,
  EventToken,
  WeeklyEvent2,
  WeeklyEvent3,
  LoginBonus,
  Tournament6HrLeft,
  Tournament24HrLeft,
  Tournament48HrLeft,
  VivuzuDedidu,
  DivevidUzaziruvu,
  MovesCollector,
  AskLives,
  CalendarEvent,
  VotingPhase,
};

// A reminder on the device, so many seconds from now.
struct LocalNotificationData {
  int id = 0;
  std::string title;
  std::string message;
  int time = 0;
  std::string profile;  // sound and icon: "dailybonus", "life", "wheel" or none
};

namespace Reminders {

// All that may bring the player back, as things stand now.
std::vector<LocalNotificationData> All();

}  // namespace Reminders
