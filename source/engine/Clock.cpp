/*
 * Keeps the run's time in one state, which Advance moves on by a frame and the other functions
 * read. In a simulated run RealTime is the sum of the steps passed in, and the date is one reading
 * of the device plus that sum; otherwise both ask the device at each call. Time adds up capped and
 * scaled frames, so it can fall behind RealTime.
 */
#include "engine/Clock.h"

#include <algorithm>
#include <chrono>
#include <ctime>
#include <optional>

#include "engine/RunState.h"

namespace Clock {
namespace {

// Of the device; the usual clocks stand still while it sleeps.
double SecondsSinceBoot() {
  timespec time{};
  clock_gettime(CLOCK_BOOTTIME, &time);
  return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) / 1e9;
}

constexpr float longestFrame = 0.1f;  // a hitch must not throw things through each other

struct State {
  float frameTime = 0, realFrameTime = 0, speed = 1;
  double time = 0, simulatedTime = 0;
  std::int64_t frame = 0;
  bool simulated = true;  // until the first frame tells
  double start = SecondsSinceBoot();
  std::int64_t utcShift = 0;         // what SetUtcNow added to the device's clock, to the tick
  std::optional<DateTime> startUtc;  // in a simulated run the date starts here
  std::optional<int> zone;
};

RunState<State> state;

DateTime DeviceUtc() {
  const auto now = std::chrono::system_clock::now().time_since_epoch();
  return DateTime(DateTime::epochTicks + std::chrono::duration_cast<std::chrono::nanoseconds>(now).count() / 100);
}

int DeviceZone(DateTime utc) {
  // The offset is looked up for the given date, so that summer time counts.
  const std::time_t seconds = utc.UnixMilliseconds() / 1000;
  std::tm local{};
  localtime_r(&seconds, &local);
  return static_cast<int>(local.tm_gmtoff / 60);
}

}  // namespace

float FrameTime() { return state->frameTime; }
float RealFrameTime() { return state->realFrameTime; }
double Time() { return state->time; }
double RealTime() {
  if (state->simulated) return state->simulatedTime;
  return SecondsSinceBoot() - state->start;
}
std::int64_t Frame() { return state->frame; }

float Speed() { return state->speed; }
void SetSpeed(float speed) { state->speed = speed; }

DateTime UtcNow() {
  // Read once and then kept: from here on the date moves only with the steps and with SetUtcNow.
  if (state->simulated && !state->startUtc) state->startUtc = DeviceUtc();
  const DateTime device = state->simulated ? state->startUtc->AddSeconds(state->simulatedTime) : DeviceUtc();
  return DateTime(device.ticks + state->utcShift);
}

DateTime LocalNow() {
  const DateTime utc = UtcNow();
  DateTime local = utc.AddMinutes(state->zone ? *state->zone : DeviceZone(utc));
  local.kind = DateTime::Kind::Local;
  return local;
}

// UtcNow already contains the old shift, so only the difference is added: with a shift of 10 ticks
// and a date 3 ticks ahead of UtcNow, the new shift is 13.
void SetUtcNow(DateTime now) { state->utcShift += now.ticks - UtcNow().ticks; }
void SetZone(int minutesEastOfUtc) { state->zone = minutesEastOfUtc; }

void Advance(float seconds, bool simulated) {
  state->simulated = simulated;
  state->simulatedTime += seconds;
  // The cap holds for frame times only: a step of 0.5 gives 0.1 here, and 0.2 in frameTime at
  // speed 2, while simulatedTime grows by 0.5.
  state->realFrameTime = std::min(seconds, longestFrame);
  state->frameTime = state->realFrameTime * state->speed;
  state->time += state->frameTime;
  ++state->frame;
}

void Reset() { *state = State(); }
bool IsSimulated() { return state->simulated; }

}  // namespace Clock
