#pragma once

#include <compare>
#include <cstdint>
#include <string>
#include <string_view>

// A calendar date and time in steps of 100 nanoseconds since 0001-01-01 00:00:00, the earliest date
// and the value of a date that was never set.
class DateTime {
 public:
  enum class Kind { Unspecified, Utc, Local };

  static constexpr std::int64_t ticksPerSecond = 10'000'000;
  static constexpr std::int64_t epochTicks = 621'355'968'000'000'000;  // 1970-01-01

  constexpr DateTime() = default;
  constexpr explicit DateTime(std::int64_t ticks, Kind kind = Kind::Utc) : ticks(ticks), kind(kind) {}
  DateTime(int year, int month, int day, int hour = 0, int minute = 0, int second = 0, Kind kind = Kind::Utc);

  static constexpr DateTime Epoch() { return DateTime(epochTicks); }
  // The epoch for what lies outside the years 1 to 9999.
  static constexpr DateTime FromUnixMilliseconds(std::int64_t ms) {
    const bool isDate = ms >= -62'135'596'800'000 && ms < 253'402'300'800'000;
    return DateTime(epochTicks + (isDate ? ms * 10'000 : 0));
  }
  constexpr std::int64_t UnixMilliseconds() const { return (ticks - epochTicks) / 10'000; }

  // ISO 8601, as in "2026-03-01T08:30:00Z"; reads it with or without fraction and zone. Other texts
  // give false and leave `date` as it is.
  std::string Iso() const;
  static bool ParseIso(std::string_view text, DateTime& date);

  // Never set: the earliest date, or the epoch, which the earliest becomes once it was saved.
  constexpr bool IsUnset() const { return ticks <= epochTicks; }

  int Year() const;
  int Month() const;
  int Day() const;
  int Hour() const { return static_cast<int>(ticks / (3600 * ticksPerSecond) % 24); }
  int Minute() const { return static_cast<int>(ticks / (60 * ticksPerSecond) % 60); }
  int Second() const { return static_cast<int>(ticks / ticksPerSecond % 60); }
  // 0 Sunday to 6 Saturday.
  int DayOfWeek() const { return static_cast<int>((ticks / (86400 * ticksPerSecond) + 1) % 7); }
  // Midnight of the same day.
  DateTime Date() const { return DateTime(ticks - ticks % (86400 * ticksPerSecond), kind); }

  // Results outside the years 1 to 9999 stop at the border.
  DateTime AddSeconds(double seconds) const;
  DateTime AddMinutes(double minutes) const { return AddSeconds(minutes * 60); }
  DateTime AddHours(double hours) const { return AddSeconds(hours * 3600); }
  DateTime AddDays(double days) const { return AddSeconds(days * 86400); }
  DateTime AddMonths(int months) const;

  // Seconds from one date to another.
  friend double operator-(DateTime a, DateTime b) {
    return static_cast<double>(a.ticks - b.ticks) / ticksPerSecond;
  }
  friend constexpr std::strong_ordering operator<=>(DateTime a, DateTime b) { return a.ticks <=> b.ticks; }
  friend constexpr bool operator==(DateTime a, DateTime b) { return a.ticks == b.ticks; }

  std::int64_t ticks = 0;
  Kind kind = Kind::Unspecified;
};
