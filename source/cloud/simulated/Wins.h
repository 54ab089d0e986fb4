#pragma once

#include <cstdint>
#include <string>

class Tree;

// The levels that real players won, as the cloud hears of them when a game writes its player's record. By
// these simulated people know how much a player usually plays.
namespace Wins {

// Levels a day since the player came, over two weeks at most.
double ADay(const Tree& tree, const std::string& player, std::int64_t now);

}  // namespace Wins
