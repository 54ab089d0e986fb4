#pragma once

#include "engine/Routine.h"

// For routines: waits until a condition has held without a break for longer than `delay` seconds of
// game time. With 0 it must hold in two frames.
//   co_await WaitWithDelay([this] { return !IsFalling(); }, 0.2f);
Until WaitWithDelay(std::function<bool()> predicate, float delay);
