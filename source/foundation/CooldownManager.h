#pragma once

#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/DateTime.h"
#include "foundation/CooldownData.h"

// Waiting periods by id, kept in the player's record, and the countdown texts that windows and
// buttons show. `force` counts by the device's clock when the server's isn't known.
class CooldownManager final : public Component {
 public:
  // Lengths that end with the calendar: at the next midnight, or on the first of the next month.
  static constexpr float DAILY_COOLDOWN = -1;
  static constexpr float MONTHLY_COOLDOWN = -2;

  // Drops those that are over.
  void OnFirstFrame() override { ClearUnusedCooldowns(); }

  // `duration` in minutes. Starting a running one starts it anew.
  static void StartCooldown(CooldownID id, float duration);
  static void EndCooldown(CooldownID id);
  // Moves the start of a running one.
  static void SetCooldownStartTime(CooldownID id, DateTime time);

  // Whole seconds left: 0 when it is over or never ran, -1 when the time isn't known.
  static double GetCooldown(CooldownID id, bool force = false);
  static bool IsOnCooldown(CooldownID id, bool force = false) { return GetCooldown(id, force) > 0; }
  // Its whole length in seconds.
  static float GetTotalCooldown(CooldownID id);
  static DateTime GetStartTime(CooldownID id);
  static std::string GetCooldownString(CooldownID id, bool force = false);
  // The two greatest units of a time, as in "3d 5h".
  static std::string GetCooldownTextFromTimeLeft(double seconds, bool shortened = true);
  // The same for a time that stands still: "2h" rather than "2h 0m".
  static std::string GetPeriodText(double seconds);

  void ClearUnusedCooldowns();
  std::vector<CooldownID> excludedFromClearUnused;
};
