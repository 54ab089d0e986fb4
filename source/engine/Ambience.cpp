/*
 * Measures the real time since the last Wake; more than eight seconds permit rest.
 */
#include "engine/Ambience.h"

#include "engine/Clock.h"
#include "engine/RunState.h"

namespace {
constexpr double secondsAwake = 8;
RunState<double> lastEvent;
}  // namespace

void Ambience::Wake() { *lastEvent = Clock::RealTime(); }
bool Ambience::MayRest() { return Clock::RealTime() - *lastEvent > secondsAwake; }
