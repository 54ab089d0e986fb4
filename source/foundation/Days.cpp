/*
 * Counts days between midnights, so 23:59 to 00:01 is one day.
 */
#include "foundation/Days.h"

#include <cmath>

#include "foundation/Outside.h"

DateTime Days::Today() { return outside->now().Date(); }

int Days::Since(DateTime time) {
  constexpr double secondsPerDay = 24 * 60 * 60;
  // Rounded, so a gap of 23 hours still makes one day.
  return static_cast<int>(std::lround((Today() - time.Date()) / secondsPerDay));
}
