#pragma once

#include <cstdint>
#include <string>

// Turns the game's clock, also that of its own cloud. It counts once the server's time is known, and goes on in the
// next run.
namespace DeveloperClock {

void PutForward(std::int64_t minutes);
// Back to the real time, with the events that were moved. Others keep the days that they remember.
void Reset();
// Both dates and what lies between them.
std::string Text();

}  // namespace DeveloperClock
