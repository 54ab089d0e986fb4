#pragma once

#include <map>
#include <string>
#include <vector>

class ISlotContent;
struct LevelDesign;

// Levels without a file, for samples and for the bot.
namespace LevelSketch {

// From the top row down: ? is a chip of any colour, a blank no slot, and the legend tells what the other
// signs are: "Crate layer=3". New chips come from above, and what travels leaves below. It asks for a
// hundred chips, so that it doesn't end soon.
LevelDesign Draw(const std::vector<std::string>& rows, const std::map<char, std::string>& legend);

// The templates of all that a level can hold besides chips and power-ups.
std::vector<ISlotContent*> Blockers();

// A board of chance, with all of them among the chips, one of the rules and one or two goals. Some are
// deep.
LevelDesign Mix();
// One with a single kind, which the goal asks for, to be tapped.
LevelDesign Only(ISlotContent& blocker);

}  // namespace LevelSketch
