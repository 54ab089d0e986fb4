/*
 * Works out calendar dates from ticks and back. Ticks count from the year 1 and std::chrono counts
 * days from 1970, so Calendar and DayTicks convert by way of epochTicks, and whatever needs a
 * year, month or day goes through them. AddSeconds and ParseIso hold their results between 0 and
 * lastTick. The kind is only carried along; it shifts no ticks.
 */
#include "engine/DateTime.h"

#include <algorithm>
#include <chrono>
#include <cmath>
#include <cstdio>

namespace {

constexpr std::int64_t ticksPerDay = 86400 * DateTime::ticksPerSecond;
constexpr std::int64_t lastTick = 3'155'378'975'999'999'999;  // the end of the year 9999

std::chrono::year_month_day Calendar(std::int64_t ticks) {
  // 1970-01-01 is day 719162 counted from the year 1, so its ticks give 0 here. Ticks must not be
  // negative, as the division cuts toward zero.
  return std::chrono::sys_days(std::chrono::days(ticks / ticksPerDay - DateTime::epochTicks / ticksPerDay));
}

std::int64_t DayTicks(int year, int month, int day) {
  const auto date = std::chrono::year(year) / month / day;
  return DateTime::epochTicks + std::chrono::sys_days(date).time_since_epoch().count() * ticksPerDay;
}

}  // namespace

DateTime::DateTime(int year, int month, int day, int hour, int minute, int second, Kind kind)
    : ticks(DayTicks(year, month, day) + (hour * 3600 + minute * 60 + second) * ticksPerSecond), kind(kind) {}

int DateTime::Year() const { return static_cast<int>(Calendar(ticks).year()); }
int DateTime::Month() const { return static_cast<int>(static_cast<unsigned>(Calendar(ticks).month())); }
int DateTime::Day() const { return static_cast<int>(static_cast<unsigned>(Calendar(ticks).day())); }

DateTime DateTime::AddSeconds(double seconds) const {
  const double sum = static_cast<double>(ticks) + seconds * ticksPerSecond;
  // Put as a negation so that NaN ends here too and never reaches llround.
  if (!(sum > 0)) return DateTime(0, kind);
  if (sum >= static_cast<double>(lastTick)) return DateTime(lastTick, kind);
  // A double near today's dates has steps of 128 ticks, so the sum above only decides about the
  // borders and the result is added in whole numbers.
  return DateTime(ticks + std::llround(seconds * ticksPerSecond), kind);
}

DateTime DateTime::AddMonths(int months) const {
  // Months counted from the year 0: 2026-01-31 gives 24312, and one month more 24313, which is
  // 2026 and month 1 + 1. That February ends on the 28th, so the day becomes 28.
  const int month = Year() * 12 + Month() - 1 + months;
  const int year = std::clamp(month / 12, 1, 9999);
  const auto last = std::chrono::year(year) / (month % 12 + 1) / std::chrono::last;
  const int day = std::min(Day(), static_cast<int>(static_cast<unsigned>(last.day())));
  return DateTime(DayTicks(year, month % 12 + 1, day) + ticks % ticksPerDay, kind);
}

std::string DateTime::Iso() const {
  char text[48];
  int length = std::snprintf(text, sizeof text, "%04d-%02d-%02dT%02d:%02d:%02d", Year(), Month(), Day(), Hour(),
                             Minute(), Second());
  // 5000000 ticks are written as ".5000000" and cut to ".5"; as the fraction isn't 0, some digit
  // stops the loop before the point.
  if (const auto fraction = static_cast<int>(ticks % ticksPerSecond)) {
    length += std::snprintf(text + length, sizeof text - length, ".%07d", fraction);
    while (text[length - 1] == '0') text[--length] = '\0';
  }
  return std::string(text) + (kind == Kind::Utc ? "Z" : "");
}

bool DateTime::ParseIso(std::string_view view, DateTime& date) {
  const std::string text(view);
  int year, month, day, hour = 0, minute = 0, second = 0, used = 0;
  if (std::sscanf(text.c_str(), "%4d-%2d-%2d%n", &year, &month, &day, &used) != 3) return false;
  if (year < 1 || !(std::chrono::year(year) / month / day).ok()) return false;
  // The %n above gave the number of characters read, so the rest of the text starts here.
  std::size_t at = used;
  if (at < text.size() && (text[at] == 'T' || text[at] == ' ')) {
    if (std::sscanf(text.c_str() + at + 1, "%2d:%2d:%2d%n", &hour, &minute, &second, &used) != 3) return false;
    if (hour < 0 || hour > 23 || minute < 0 || minute > 59 || second < 0 || second > 59) return false;
    at += 1 + used;
  }
  std::int64_t fraction = 0;
  if (at < text.size() && text[at] == '.') {
    // The first digit is worth 1000000 ticks and the seventh 1; after that the unit is 0 and
    // further digits add nothing. ".25" gives 2500000.
    std::int64_t unit = ticksPerSecond / 10;
    for (++at; at < text.size() && text[at] >= '0' && text[at] <= '9'; ++at, unit /= 10)
      fraction += (text[at] - '0') * unit;
  }
  Kind kind = Kind::Unspecified;
  std::int64_t offset = 0;
  if (at < text.size()) {
    int hours = 0, minutes = 0;
    kind = Kind::Utc;
    if (text[at] == '+' || text[at] == '-') {
      if (std::sscanf(text.c_str() + at + 1, "%2d:%2d", &hours, &minutes) < 1) return false;
      // Subtracted below to get UTC: 08:30+02:00 becomes 06:30.
      offset = (text[at] == '-' ? -1 : 1) * (hours * 3600LL + minutes * 60LL) * ticksPerSecond;
    } else if (text[at] != 'Z') {
      return false;
    }
  }
  // First write to the caller's date, after the last check that can fail.
  date = DateTime(year, month, day, hour, minute, second, kind);
  date.ticks = std::clamp<std::int64_t>(date.ticks + fraction - offset, 0, lastTick);
  return true;
}
