#pragma once

#include <cstdint>

#include "engine/DateTime.h"

// All clocks of the game. Each can be set from outside: most of the game hangs on days, hours and
// countdowns, and scripts and tests turn them. Server time is the game's own and rests on these.
namespace Clock {

// Seconds of the running frame: at the game's speed, and as a clock on the wall sees them.
float FrameTime();
float RealFrameTime();
// Seconds since the run started, at the game's speed; stands still while the speed is 0.
double Time();
// Seconds since the run started; goes on in the background.
double RealTime();
// Number of the running frame, from 1.
std::int64_t Frame();

// 1 is normal speed, 0 is paused.
float Speed();
void SetSpeed(float speed);

DateTime UtcNow();
DateTime LocalNow();
// Sets the device's clock as the game sees it; it ticks on from there.
void SetUtcNow(DateTime now);
void SetZone(int minutesEastOfUtc);

// Goes on by one frame. A headless run passes the same step each time and then runs as fast as it can.
void Advance(float seconds, bool simulated);
void Reset();
// Whether frames have a fixed step; true until the first one tells.
bool IsSimulated();

}  // namespace Clock
