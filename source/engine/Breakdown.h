#pragma once

#include <string>

// Why the game can't go on. Telling it ends the game; the program shows it to the player.
namespace Breakdown {

void Tell(std::string reason);
const std::string& Reason();  // empty: there was none

}  // namespace Breakdown
