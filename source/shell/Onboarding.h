#pragma once

// What newcomers have reached. Each step is noted once, in their record and in the cloud, so that we see
// where players stop.
namespace Onboarding {

// False when the step was noted before, or the player knows the game already.
bool Pass(const char* step);

}  // namespace Onboarding
