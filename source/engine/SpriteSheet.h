#pragma once

#include <string_view>
#include <vector>

#include "engine/Sprite.h"

// The list of sprites that the build writes, beside a file of pixels for each sheet that it names (PackedSheet.h).
namespace SpriteSheet {

// What a list names; wrong lines are left out and logged.
std::vector<Sprite> ReadList(std::string_view list);

}  // namespace SpriteSheet
