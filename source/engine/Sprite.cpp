#include "engine/Sprite.h"

#include <lz4.h>

#include <cstdint>
#include <cstring>
#include <fstream>
#include <map>
#include <memory>
#include <sstream>

#include "engine/Fields.h"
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
    if (words)
      sprites[sprite.name] = sprite;
    else
      Log::Error("[Sprite] The list of sprites has a wrong line: " + line);
  }
  return sprites;
}

const Sprites& AllSprites() {
  static const Sprites sprites = ReadList();
  return sprites;
}

std::string SheetPath(const std::string& sheet) { return Files::Built() + "/sheets/" + sheet + ".sheet"; }

// The head of a sheet's file; an LZ4 block of the pixels follows it.
struct SheetHead {
  char magic[4] = {};
  std::uint32_t width = 0, height = 0, packedSize = 0;

  bool IsSound() const {
    constexpr std::uint32_t largest = 8192;
    return std::string_view(magic, 4) == "LVSH" && width > 0 && width <= largest && height > 0 && height <= largest;
  }
};

Texture::Pixels ReadPixels(const std::string& sheet) {
  const std::string file = Files::Read(SheetPath(sheet)).value_or("");
  SheetHead head;
  if (file.size() < sizeof head) return {};
  std::memcpy(&head, file.data(), sizeof head);
  if (!head.IsSound()) return {};
  Texture::Pixels pixels(static_cast<std::size_t>(head.width) * head.height * 4);
  const int size = LZ4_decompress_safe(file.data() + sizeof head, reinterpret_cast<char*>(pixels.data()),
                                       static_cast<int>(file.size() - sizeof head), static_cast<int>(pixels.size()));
  if (size != static_cast<int>(pixels.size())) Log::Error("[Sprite] The sheet " + sheet + " is broken");
  return pixels;
}

}  // namespace

std::unique_ptr<Texture> Sprite::OpenSheet(const std::string& sheet) {
  SheetHead head;
  std::ifstream file(SheetPath(sheet), std::ios::binary);
  if (!file.read(reinterpret_cast<char*>(&head), sizeof head) || !head.IsSound()) {
    Log::Error("[Sprite] There is no sound sheet " + sheet);
    return nullptr;
  }
  return std::make_unique<Texture>(static_cast<int>(head.width), static_cast<int>(head.height),
                                   [sheet] { return ReadPixels(sheet); });
}

const Sprite* Sprite::Find(std::string_view name) {
  const auto found = AllSprites().find(name);
  return found == AllSprites().end() ? nullptr : &found->second;
}

namespace {

// What a sheet can't hold lies on the next one: "ui", "ui_2", "ui_3".
bool IsPartOf(std::string_view sheet, std::string_view group) {
  if (!sheet.starts_with(group)) return false;
  const std::string_view rest = sheet.substr(group.size());
  std::int64_t number;
  return rest.empty() || (rest.front() == '_' && types::ReadNumber(rest.substr(1), number));
}

}  // namespace

std::vector<const Sprite*> Sprite::AllOn(std::string_view group) {
  std::vector<const Sprite*> found;
  for (const auto& [name, sprite] : AllSprites())
    if (IsPartOf(sprite.sheet, group)) found.push_back(&sprite);
  return found;
}
