#pragma once

#include <cstdint>

// What testers unlock for the rest of the run: shorter ways to all features, and the panel of developers.
namespace CheatMode {

void Activate();
// That level is the next one, or the nearest that there is. Gives its number.
int ReachLevel(std::int64_t level);

}  // namespace CheatMode
