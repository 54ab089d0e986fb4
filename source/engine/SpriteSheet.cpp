#include "engine/SpriteSheet.h"

#include <lz4.h>

#include <cstdint>
#include <cstring>
#include <sstream>
#include <utility>

#include "engine/Log.h"
#include "engine/Texture.h"

std::vector<Sprite> SpriteSheet::ReadList(std::string_view list) {
  std::vector<Sprite> sprites;
  std::istringstream lines{std::string(list)};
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
      sprites.push_back(sprite);
    else
      Log::Error("[SpriteSheet] The list of sprites has a wrong line: " + line);
  }
  return sprites;
}

namespace {

// The head of a sheet's file; an LZ4 block of the pixels follows it.
struct SheetHead {
  char magic[4] = {};
  std::uint32_t width = 0, height = 0, packedSize = 0;

  bool IsSound() const {
    constexpr std::uint32_t largest = 8192;
    return std::string_view(magic, 4) == "LVSH" && width > 0 && width <= largest && height > 0 && height <= largest;
  }
};
static_assert(sizeof(SheetHead) == SpriteSheet::headSize);

SheetHead ReadHead(std::string_view file) {
  SheetHead head;
  if (file.size() >= sizeof head) std::memcpy(&head, file.data(), sizeof head);
  return head;
}

Texture::Pixels ReadPixels(const std::string& file) {
  const SheetHead head = ReadHead(file);
  if (!head.IsSound()) return {};
  Texture::Pixels pixels(static_cast<std::size_t>(head.width) * head.height * 4);
  const int size = LZ4_decompress_safe(file.data() + sizeof head, reinterpret_cast<char*>(pixels.data()),
                                       static_cast<int>(file.size() - sizeof head), static_cast<int>(pixels.size()));
  if (size != static_cast<int>(pixels.size())) Log::Error("[SpriteSheet] A sheet is broken");
  return pixels;
}

}  // namespace

std::unique_ptr<Texture> SpriteSheet::Open(std::string_view head, std::function<std::string()> readFile) {
  const SheetHead its = ReadHead(head);
  if (!its.IsSound()) return nullptr;
  return std::make_unique<Texture>(static_cast<int>(its.width), static_cast<int>(its.height),
                                   [read = std::move(readFile)] { return ReadPixels(read()); });
}
