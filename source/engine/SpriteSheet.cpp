/*
 * Reads sprites from text, one a line with words between spaces; empty lines and those that begin
 * with # are skipped.
 */
#include "engine/SpriteSheet.h"

#include <sstream>
#include <utility>

#include "engine/Log.h"

std::vector<Sprite> SpriteSheet::ReadList(std::string_view list) {
  std::vector<Sprite> sprites;
  std::istringstream lines{std::string(list)};
  for (std::string line; std::getline(lines, line);) {
    if (line.empty() || line[0] == '#') continue;
    std::istringstream words(line);
    Sprite sprite;
    Vector2 size;
    // The order of the words is the format. The pivot isn't among them and keeps its default, the
    // middle.
    words >> sprite.name >> sprite.sheet >> sprite.area.min.x >> sprite.area.min.y >> size.x >> size.y;
    words >> sprite.size.x >> sprite.size.y;
    words >> sprite.borderMin.x >> sprite.borderMin.y >> sprite.borderMax.x >> sprite.borderMax.y;
    sprite.area.max = sprite.area.min + size;
    // One failed read makes all later ones fail, so this single test finds a missing or malformed
    // number anywhere in the line.
    if (words)
      sprites.push_back(sprite);
    else
      Log::Error("[SpriteSheet] The list of sprites has a wrong line: " + line);
  }
  return sprites;
}
