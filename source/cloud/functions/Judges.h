#pragma once

#include <string>

class Tree;

// The judges of design contests, who look at the pieces that stand in a player's own room.
namespace Judges {

// 1 to 5: how full it is, and how well its styles and colours match. Luck, from 0 to 1, counts a little.
double Stars(const Tree& tree, const std::string& player, double luck);

}  // namespace Judges
