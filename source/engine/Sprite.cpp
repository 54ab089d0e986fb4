#include "engine/Sprite.h"

#include <cstring>
#include <map>
#include <memory>
#include <sstream>

#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Texture.h"

namespace {

using Sprites = std::map<std::string, Sprite, std::less<>>;

// The list that the build wrote beside the sheets.
Sprites ReadList() {
  Sprites sprites;
  std::istringstream lines(Files::Read(Files::Built() + "/sheets/sprites.txt").value_or(""));
  for (std::string line; std::getline(lines, line);) {
    if (line.empty() || line[0] == '#') continue;
    std::istringstream words(line);
    Sprite sprite;
    Vector2 size;
    words >> sprite.name >> sprite.sheet >> sprite.area.min.x >> sprite.area.min.y >> size.x >> size.y;
    words >> sprite.size.x >> sprite.size.y;
    words >> sprite.borderMin.x >> sprite.borderMin.y >> sprite.borderMax.x >> sprite.borderMax.y;
    sprite.area.max = sprite.area.min + size;
    if (words) sprites[sprite.name] = sprite;
    else Log::Error("[Sprite] The list of sprites has a wrong line: " + line);
  }
  return sprites;
}

const Sprites& AllSprites() {
  static const Sprites sprites = ReadList();
  return sprites;
}

std::unique_ptr<Texture> ReadSheet(const std::string& name) {
  const std::string file = Files::Read(Files::Built() + "/sheets/" + name + ".sheet").value_or("");
  std::uint32_t head[4] = {};  // "LVSH", width, height, size of what follows
  if (file.size() >= sizeof head) std::memcpy(head, file.data(), sizeof head);
  auto texture = Texture::Unpack(static_cast<int>(head[1]), static_cast<int>(head[2]),
                                 std::string_view(file).substr(std::min(file.size(), sizeof head)));
  if (!texture) Log::Error("[Sprite] The sheet " + name + " is missing or broken");
  return texture;
}

}  // namespace

const Texture* Sprite::GetTexture() const {
  static std::map<std::string, std::unique_ptr<Texture>> sheets;
  if (texture) return texture;
  const auto [found, isNew] = sheets.try_emplace(sheet);
  if (isNew) found->second = ReadSheet(sheet);
  return found->second.get();
}

const Sprite* Sprite::Find(std::string_view name) {
  const auto found = AllSprites().find(name);
  return found == AllSprites().end() ? nullptr : &found->second;
}

std::vector<const Sprite*> Sprite::AllOn(std::string_view sheet) {
  std::vector<const Sprite*> found;
  for (const auto& [name, sprite] : AllSprites())
    if (sprite.sheet == sheet) found.push_back(&sprite);
  return found;
}
