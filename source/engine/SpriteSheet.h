#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/Sprite.h"

class Texture;

// How the build writes pictures: a list of sprites, and a file of pixels for each sheet that it names.
namespace SpriteSheet {

// What a list names; wrong lines are left out and logged.
std::vector<Sprite> ReadList(std::string_view list);
// A sheet as one picture, from the content of its file; none when that is no sheet.
std::unique_ptr<Texture> Open(std::string file);

}  // namespace SpriteSheet
