#pragma once

#include "engine/DateTime.h"

// As DateTime::DayOfWeek counts them.
enum Weekday { Sunday, Monday, Tuesday, Wednesday, Thursday, Friday, Saturday };

// Days as the game counts them: by the server's time, from one midnight to the next.
namespace Days {

// Midnight of the running day.
DateTime Today();
// Midnights that passed since then: 0 on the same day, below 0 for a day to come.
int Since(DateTime time);
// Whether a day has begun since then. A date that was never set always lies back, and one that lies more than a week
// ahead was noted by a wrong clock.
inline bool IsNewSince(DateTime time) {
  const int days = Since(time);
  return days > 0 || days < -7;
}

}  // namespace Days
