#pragma once

#include <map>
#include <string>
#include <vector>

struct LevelDesign;

// Levels without a file, for samples and for the bot.
namespace LevelSketch {

// From the top row down: ? is a chip of any colour, a blank no slot, and the legend tells what the other
// signs are: "Crate layer=3". New chips come from above, and what travels leaves below. It asks for a
// hundred chips, so that it doesn't end soon.
LevelDesign Draw(const std::vector<std::string>& rows, const std::map<char, std::string>& legend);

// A board of chance, with all kinds of blockers among the chips, one of the rules and one or two goals.
// Some are deep.
LevelDesign Mix();

}  // namespace LevelSketch
