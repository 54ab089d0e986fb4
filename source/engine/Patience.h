#pragma once

#include <functional>

#include "engine/Routine.h"

// Waits for something that may never come, for so many seconds of real time. True when it came.
//   if (!co_await CameWithin(3, [this] { return isReady; })) ...
Routine<bool> CameWithin(double seconds, std::function<bool()> came);
