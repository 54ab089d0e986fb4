#pragma once

#include <cstdint>
#include <string>
#include <vector>

class Tree;

// The levels that real players won, as the cloud hears of them when a game writes its player's record. By
// these simulated people know how much a player usually plays.
namespace Wins {

// Levels a day since the player came, over two weeks at most.
double ADay(const Tree& tree, const std::string& player, std::int64_t now);
// Of each of these players, on all days from one time until the other, which lie in the last two weeks.
std::vector<int> Between(const Tree& tree, const std::vector<std::string>& players, std::int64_t from,
                         std::int64_t until);

}  // namespace Wins
